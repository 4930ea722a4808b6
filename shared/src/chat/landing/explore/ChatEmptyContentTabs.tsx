import { ControlGroup } from '@/design/controls/group';
import styles from './explore.module.css';
import type { ExploreTab } from './records';

interface ChatEmptyContentTabsProps {
  tabs: readonly ExploreTab[];
  activeTabId: string;
  onChange(id: string): void;
}

export const ChatEmptyContentTabs = ({ tabs, activeTabId, onChange }: ChatEmptyContentTabsProps) => (
  <ControlGroup role="tablist" label="内容分类" className={styles.tabs}>
    {tabs.map(({ id, label }, index) => (
      // Tab names are not unique.
      <button
        key={index}
        type="button"
        role="tab"
        aria-selected={id === activeTabId}
        onClick={() => onChange(id)}
      >
        {label}
      </button>
    ))}
  </ControlGroup>
);
