import { ChevronRight, type LucideIcon } from 'lucide-react';
import { useRef, type KeyboardEvent, type ReactNode, type Ref } from 'react';
import { useOneTabStop } from '../controls/group';
import styles from './row-list.module.css';

/** Rows that open something: one stop of the tab key, arrow keys within. */
export function RowList({ label, children }: { label: string; children: ReactNode }) {
  const list = useRef<HTMLUListElement>(null);
  const keys = useOneTabStop(list);
  /** Up and down lead from row to row, past the tools. */
  const moveByRow = (event: KeyboardEvent<HTMLElement>) => {
    const row = (event.target as Element).closest('li');
    const isDown = event.key === 'ArrowDown';
    if (!row || (!isDown && event.key !== 'ArrowUp')) return keys.onKeyDown(event);
    event.preventDefault();
    const next = isDown ? row.nextElementSibling : row.previousElementSibling;
    // From one box to tick to the next, otherwise to what opens the row; where nothing does, to its first tool.
    const same = (event.target as Element).matches('input') ? 'input' : ':scope > button';
    (next?.querySelector<HTMLElement>(same) ?? next?.querySelector('button'))?.focus();
  };
  return (
    // The rows are the controls; the list only passes the focus on.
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
  /** Small print with icons; what is not known is left out. */
  facts?: readonly (RowFact | false | null | undefined)[];
  /** A picture or a box to tick, before the text. */
  leading?: ReactNode;
  /** At the right end: a time, a state, a figure. */
  end?: ReactNode;
  /** `IconButton`s that show under the pointer and on focus. */
  tools?: ReactNode;
  isSelected?: boolean;
  onOpen: () => unknown;
  ref?: Ref<HTMLLIElement>;
}

export const ListRow = (props: ListRowProps) => {
  const { name, second, facts, leading, end, tools, isSelected, onOpen, ref } = props;
  const known = facts?.filter((fact) => fact && fact.text) as RowFact[] | undefined;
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
          {known?.length ? (
            <span className={styles.facts}>
              {known.map(({ Icon, text }) => (
                <span key={text}>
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
