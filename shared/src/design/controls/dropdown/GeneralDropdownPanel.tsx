import { createContext, type MouseEvent, type ReactNode, type RefObject, type SyntheticEvent } from 'react';
import { DROPDOWN_MAX_HEIGHT } from './constants';
import styles from './dropdown.module.css';
import { isEditableTarget } from '../input/is-editable-target';

interface GeneralDropdownPanelProps {
  /** The rows. */
  children: ReactNode;
  header?: ReactNode;
  footer?: ReactNode;
  ariaLabel?: string;
  /** Maximum height of the rows, without header and footer. */
  maxHeight?: number;
  listRef?: RefObject<HTMLDivElement | null>;
  /** "menu" for commands instead of options; the rows take their role from it. */
  role?: 'listbox' | 'menu';
  /** The id of the highlighted row, for a menu that has the focus itself. */
  activeId?: string | undefined;
  multiple?: boolean;
  id?: string;
}

export const DropdownRole = createContext<'listbox' | 'menu'>('listbox');

const stopPropagation = (event: SyntheticEvent) => event.stopPropagation();
/** Keeps the focus on the trigger or in the search box when a row is pressed. */
const keepFocus = (event: MouseEvent) => {
  if (!isEditableTarget(event.target)) event.preventDefault();
};

/** The panel of a dropdown: header, scrolling rows, footer. */
export function GeneralDropdownPanel({
  children,
  header,
  footer,
  ariaLabel,
  maxHeight = DROPDOWN_MAX_HEIGHT,
  listRef,
  role = 'listbox',
  activeId,
  multiple = false,
  id,
}: GeneralDropdownPanelProps) {
  return (
    <DropdownRole value={role}>
      {/* The rows handle presses and keys; these handlers only keep focus and scrolling inside. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions */}
      <div
        className={styles['panel']}
        onMouseDown={keepFocus}
        onWheel={stopPropagation}
        onTouchMove={stopPropagation}
      >
        {header ? <div className={styles['header']}>{header}</div> : null}
        <div
          ref={listRef}
          id={id}
          role={role}
          aria-label={ariaLabel}
          tabIndex={role === 'menu' ? -1 : undefined}
          data-sw-ring="none"
          aria-activedescendant={activeId}
          aria-multiselectable={multiple || undefined}
          className={styles['list']}
          style={{ maxHeight }}
        >
          {children}
        </div>
        {footer}
      </div>
    </DropdownRole>
  );
}
