import { ChevronRight, type LucideIcon } from 'lucide-react';
import { useRef, type KeyboardEvent, type ReactNode, type Ref } from 'react';
import { useOneTabStop } from '../controls/group';
import styles from './row-list.module.css';

/** A list of rows that can be opened; one tab stop with arrow key navigation. */
export function RowList({ label, children }: { label: string; children: ReactNode }) {
  const list = useRef<HTMLUListElement>(null);
  const keys = useOneTabStop(list);
  /** Up and Down move between rows and skip the tools. */
  const moveByRow = (event: KeyboardEvent<HTMLElement>) => {
    // Already handled by a menu's button.
    if (event.defaultPrevented) return;
    const row = (event.target as Element).closest('li');
    const isDown = event.key === 'ArrowDown';
    if (!row || (!isDown && event.key !== 'ArrowUp')) return keys.onKeyDown(event);
    event.preventDefault();
    const next = isDown ? row.nextElementSibling : row.previousElementSibling;
    // Moves from checkbox to checkbox. From another element, moves to the button that opens the row, or to the first
    // tool if there is no such button.
    const sameControl = (event.target as Element).matches('input') ? 'input' : ':scope > button';
    (next?.querySelector<HTMLElement>(sameControl) ?? next?.querySelector('button'))?.focus();
  };
  return (
    // Only the rows are controls; the list handles their arrow keys.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <ul ref={list} className={styles.list} aria-label={label} {...keys} onKeyDown={moveByRow}>
      {children}
    </ul>
  );
}

export interface RowFact {
  Icon?: LucideIcon;
  text: string;
}

interface ListRowProps {
  name: string;
  second?: ReactNode;
  /** Details in small text with icons; empty ones are skipped. */
  facts?: readonly (RowFact | false | null | undefined)[];
  /** A picture or a checkbox before the text. */
  leading?: ReactNode;
  /** At the right end: a time, a status or a number. */
  end?: ReactNode;
  /** `IconButton`s, visible on hover and focus. */
  tools?: ReactNode;
  isSelected?: boolean;
  onOpen: () => unknown;
  ref?: Ref<HTMLLIElement>;
}

export const ListRow = (props: ListRowProps) => {
  const { name, second, facts, leading, end, tools, isSelected, onOpen, ref } = props;
  const visibleFacts = facts?.filter((fact) => fact && fact.text) as RowFact[] | undefined;
  return (
    <li ref={ref} className={styles.row} data-selected={isSelected || undefined}>
      {leading ? <span className={styles.leading}>{leading}</span> : null}
      <button
        type="button"
        className={styles.open}
        data-sw-ring="none"
        aria-current={isSelected || undefined}
        onClick={() => onOpen()}
      >
        <span className={styles.text}>
          <span className={styles.name}>{name}</span>
          {second ? <span className={styles.second}>{second}</span> : null}
          {visibleFacts?.length ? (
            <span className={styles.facts}>
              {visibleFacts.map(({ Icon, text }, index) => (
                // Texts are not unique.
                <span key={index}>
                  {Icon ? <Icon size={14} aria-hidden /> : null}
                  <span>{text}</span>
                </span>
              ))}
            </span>
          ) : null}
        </span>
        {end ? <span className={styles.end}>{end}</span> : null}
      </button>
      {tools ? <span className={styles.tools}>{tools}</span> : null}
      <ChevronRight className={styles.chevron} size={16} aria-hidden />
    </li>
  );
};
