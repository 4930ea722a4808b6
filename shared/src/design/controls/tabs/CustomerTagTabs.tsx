import { Activity, useEffect, useId, useState, type ReactNode } from 'react';
import { TabStrip, type TabStripItem } from './TabStrip';
import styles from './tabs.module.css';

export interface CustomerTabItem extends TabStripItem {
  content: ReactNode;
}

export interface CustomerTagTabsProps<Tab extends CustomerTabItem> {
  /** Controlled list: the caller removes closed tabs, in `onCloseTab` or `onTabsChange`. */
  tabs?: readonly Tab[] | null | undefined;
  defaultTabs?: readonly Tab[];
  /** Controlled selection. */
  activeKey?: string | null | undefined;
  defaultActiveKey?: string | null;
  /** The accessible name of the tab list. */
  label?: string;
  onActiveKeyChange?: (key: string) => void;
  onTabsChange?: (tabs: Tab[]) => void;
  onCloseTab?: (tab: Tab) => void;
  /** Called when the close button of the panel is pressed or the last tab was closed. */
  onClose?: (() => void) | undefined;
}

/** A panel with several documents: a tab strip and the content of the active tab. */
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
    // Only when there is no selection yet, not on every render.
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, [activeKey, firstKey]);

  const close = (tab: Tab) => {
    onCloseTab?.(tab);
    const remaining = tabs.filter(({ key }) => key !== tab.key);
    if (!props.tabs) setOwnTabs(remaining);
    onTabsChange?.(remaining);
    if (tab.key === activeKey) {
      if (remaining[0]) select(remaining[0].key);
      else setOwnKey(null);
    }
    if (!remaining.length) onClose?.();
  };

  // Opened tabs stay mounted, to keep their scroll position and input.
  const [openedKeys, setOpenedKeys] = useState<readonly string[]>([]);
  if (active && !openedKeys.includes(active.key)) setOpenedKeys([...openedKeys, active.key]);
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
          .filter(({ key }) => openedKeys.includes(key))
          .map(({ key, content }) => (
            <Activity key={key} mode={key === active?.key ? 'visible' : 'hidden'}>
              {content}
            </Activity>
          ))}
      </div>
    </div>
  );
}
