import type { CSSProperties } from 'react';
import { ControlGroup } from '../controls/group';
import styles from './filter-tabs.module.css';

export interface FilterTab<Key extends string> {
  key: Key;
  label: string;
  /** Numbers above 99 are shown as "99+"; strings are shown unchanged. */
  count?: number | string | undefined;
  /** The accessible name, instead of label and count. */
  accessibilityLabel?: string;
  /** Minimum width in px, so that a changing count does not move the other tabs. */
  minWidth?: number;
}

interface FilterTabsProps<Key extends string> {
  /** The accessible name. */
  label: string;
  tabs: readonly FilterTab<Key>[];
  chosen: Key;
  onChoose: (key: Key) => void;
}

/** Tabs that filter a list, with the number of entries in each. */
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
