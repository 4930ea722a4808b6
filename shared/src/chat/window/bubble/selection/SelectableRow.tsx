import { Check } from 'lucide-react';
import { useEffect, useMemo, useRef, type KeyboardEvent, type MouseEvent, type ReactNode } from 'react';
import type { ChatMessage } from '@/conversation/types';
import styles from './selectable-row.module.css';
import { isPressOnRow } from './is-press-on-row';
import { useIsSelected, useSelectionActions, useSelectionMode } from './use-selection';

/** Row around a message. A press selects the message; a checkbox is visible while messages are being selected. */
export function SelectableRow({ message, children }: { message: ChatMessage; children: ReactNode }) {
  const mode = useSelectionMode();
  const isSelecting = mode === 'favourite' || mode === 'share';
  const isSelected = useIsSelected(message.id);
  const { toggleMessageSelection } = useSelectionActions();
  const row = useRef<HTMLDivElement>(null);
  // Read during render, because the focused button is removed when the selection starts.
  const hadFocus = useMemo(
    () => isSelecting && document.activeElement?.closest('[data-selectable]'),
    [isSelecting],
  );
  useEffect(() => {
    if (hadFocus && hadFocus === row.current) row.current.focus({ preventScroll: true });
  }, [hadFocus]);
  const press = (event: MouseEvent<HTMLDivElement>) => {
    if (isPressOnRow(event.target, event.currentTarget)) toggleMessageSelection(message);
  };
  const keyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    if (event.target !== event.currentTarget || (event.key !== ' ' && event.key !== 'Enter')) return;
    event.preventDefault();
    toggleMessageSelection(message);
  };
  const checkboxProps = {
    role: 'checkbox',
    tabIndex: 0,
    'aria-checked': isSelected,
    'aria-label': message.type === 'USER' ? '选择这条提问' : '选择这条回答',
    onKeyDown: keyDown,
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- it has a role and key handlers while messages are being selected
    <div
      ref={row}
      className={styles.row}
      data-selectable=""
      data-selecting={isSelecting || undefined}
      data-side={message.type === 'USER' ? 'right' : 'left'}
      onClick={press}
      {...(isSelecting ? checkboxProps : {})}
    >
      {isSelecting ? <SharingSelectionCheckbox selected={isSelected} /> : null}
      {children}
    </div>
  );
}

const SharingSelectionCheckbox = ({ selected }: { selected: boolean }) => (
  <span className={styles.box} data-selected={selected || undefined}>
    {selected ? <Check size={14} strokeWidth={3} aria-hidden /> : null}
  </span>
);
