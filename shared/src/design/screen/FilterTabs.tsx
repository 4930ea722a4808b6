import type { CSSProperties } from 'react';
import { ControlGroup } from '../controls/group';
import styles from './filter-tabs.module.css';

export interface FilterTab<Key extends string> {
  key: Key;
  label: string;
  /** A number above 99 is cut short, a text is not. */
  count?: number | string | undefined;
  /** Read aloud in place of label and count. */
  accessibilityLabel?: string;
  /** It is never narrower, whatever its count. */
  minWidth?: number;
}

interface FilterTabsProps<Key extends string> {
  /** What is chosen here, for screen readers. */
  label: string;
  tabs: readonly FilterTab<Key>[];
  chosen: Key;
  onChoose: (key: Key) => void;
}

/** The parts of a list, one of which is shown, with the number of entries in each. */
export const FilterTabs = <Key extends string>({ label, tabs, chosen, onChoose }: FilterTabsProps<Key>) => (
  <ControlGroup role="tablist" label={label} className={styles.tabs}>
    {tabs.map(({ key, label: text, count, accessibilityLabel, minWidth }) => (
      <button
        key={key}
        type="button"
        role="tab"
        className={styles.tab}
        style={minWidth ? ({ '--tab-least': `${minWidth}px` } as CSSProperties) : undefined}
        aria-label={accessibilityLabel}
        aria-selected={key === chosen}
        onClick={() => onChoose(key)}
      >
        {text}
        {count === undefined ? null : <span>{typeof count === 'number' && count > 99 ? '99+' : count}</span>}
      </button>
    ))}
  </ControlGroup>
);
