import { createContext, type MouseEvent, type ReactNode, type RefObject, type SyntheticEvent } from 'react';
import { DROPDOWN_MAX_HEIGHT } from './constants';
import styles from './dropdown.module.css';
import { isEditableTarget } from '../input/is-editable-target';

export interface GeneralDropdownPanelProps {
  /** The rows. */
  children: ReactNode;
  header?: ReactNode;
  footer?: ReactNode;
  ariaLabel?: string;
  /** Height of the rows alone; header and footer come on top. */
  maxHeight?: number;
  listRef?: RefObject<HTMLDivElement | null>;
  /** "menu" for commands instead of choices; the rows follow. */
  role?: 'listbox' | 'menu';
  /** The highlighted row of a menu, which has the focus itself. */
  activeId?: string | undefined;
  multiple?: boolean;
  id?: string;
}

export const DropdownRole = createContext<'listbox' | 'menu'>('listbox');

const keepInside = (event: SyntheticEvent) => event.stopPropagation();
/** Pressing a row leaves the focus on the trigger or in the search box. */
const keepFocus = (event: MouseEvent) => {
  if (!isEditableTarget(event.target)) event.preventDefault();
};

/** The surface of a list: header, scrolling rows, footer. */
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
      {/* The rows have the presses and keys; this only keeps focus and scrolling in place. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions */}
      <div className={styles['panel']} onMouseDown={keepFocus} onWheel={keepInside} onTouchMove={keepInside}>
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
