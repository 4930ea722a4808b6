import { Activity, useEffect, useId, useState, type ReactNode } from 'react';
import { TabStrip, type TabStripItem } from './TabStrip';
import styles from './tabs.module.css';

export interface CustomerTabItem extends TabStripItem {
  content: ReactNode;
}

export interface CustomerTagTabsProps<Tab extends CustomerTabItem> {
  /** Given, its owner keeps the list, and takes out what was closed; otherwise it is kept here. */
  tabs?: readonly Tab[] | null | undefined;
  defaultTabs?: readonly Tab[];
  /** Given, its owner keeps the choice; otherwise it is kept here. */
  activeKey?: string | null | undefined;
  defaultActiveKey?: string | null;
  /** What the tabs belong to, for screen readers. */
  label?: string;
  onActiveKeyChange?: (key: string) => void;
  onTabsChange?: (tabs: Tab[]) => void;
  onCloseTab?: (tab: Tab) => void;
  /** The whole panel is to close: its cross was pressed, or no tab is left. */
  onClose?: (() => void) | undefined;
}

/** Several documents in one panel: the strip of tabs, and below it the one in front. */
export function CustomerTagTabs<Tab extends CustomerTabItem>(props: CustomerTagTabsProps<Tab>) {
  const { defaultTabs = [], defaultActiveKey = null, label = '打开的内容' } = props;
  const { onActiveKeyChange, onTabsChange, onCloseTab, onClose } = props;
  const [ownTabs, setOwnTabs] = useState(defaultTabs);
  const [ownKey, setOwnKey] = useState(defaultActiveKey);
  const tabs = props.tabs ?? ownTabs;
  const activeKey = props.activeKey ?? ownKey;
  const active = tabs.find(({ key }) => key === activeKey) ?? tabs[0];
  const panelId = useId();

  const select = (key: string) => {
    if (props.activeKey === null || props.activeKey === undefined) setOwnKey(key);
    onActiveKeyChange?.(key);
  };
  const firstKey = tabs[0]?.key;
  useEffect(() => {
    if (activeKey === null && firstKey) select(firstKey);
    // Only when there is no choice yet, not whenever the owner draws anew.
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, [activeKey, firstKey]);

  const close = (tab: Tab) => {
    onCloseTab?.(tab);
    const left = tabs.filter(({ key }) => key !== tab.key);
    if (!props.tabs) setOwnTabs(left);
    onTabsChange?.(left);
    if (tab.key === activeKey) {
      if (left[0]) select(left[0].key);
      else setOwnKey(null);
    }
    if (!left.length) onClose?.();
  };

  // What was read keeps its place and whatever was typed into it while another tab is in front.
  const [seen, setSeen] = useState<readonly string[]>([]);
  if (active && !seen.includes(active.key)) setSeen([...seen, active.key]);
  return (
    <div className={styles.panel}>
      <TabStrip
        tabs={tabs}
        activeKey={active?.key ?? ''}
        label={label}
        panelId={panelId}
        onSelect={select}
        onCloseTab={close}
        onClose={onClose}
      />
      <div id={panelId} role="tabpanel" aria-label={active?.label} className={styles.content}>
        {tabs
          .filter(({ key }) => seen.includes(key))
          .map(({ key, content }) => (
            <Activity key={key} mode={key === active?.key ? 'visible' : 'hidden'}>
              {content}
            </Activity>
          ))}
      </div>
    </div>
  );
}
