import { Ellipsis, Sparkles, X } from 'lucide-react';
import { useRef, useState, type CSSProperties, type KeyboardEvent, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { useOnLayout } from '../layout-event';
import { ActionMenu } from '../menu';
import { GeneralPressable } from '../pressable';
import { FolderTabCurveShell } from '../scroll';
import { Tooltip } from '../tooltip';
import { fitTabs } from './fit-tabs';
import styles from './tabs.module.css';

export interface TabStripItem {
  key: string;
  label: string;
  icon?: ReactNode;
  /** False removes the close button. */
  closable?: boolean;
  /** Pinned tabs come first. */
  pinned?: boolean;
  /** Replaces the brand colour of icon and label while the tab is active. */
  activeTextColor?: string | undefined;
}

interface TabStripProps<Tab extends TabStripItem> {
  tabs: readonly Tab[];
  activeKey: string;
  /** The accessible name of the tab list. */
  label: string;
  onSelect(key: string): void;
  onCloseTab(tab: Tab): void;
  /** Closes the whole panel. The close button is only shown if this is set. */
  onClose?: (() => void) | undefined;
  /** The id of the element that shows the active tab. */
  panelId?: string;
}

const iconOf = ({ icon }: TabStripItem) => (
  <span className={styles.icon}>{icon ?? <Sparkles size={16} strokeWidth={1.8} aria-hidden />}</span>
);

/** Shows the full label in a tooltip if it is truncated. */
function Label({ text }: { text: string }) {
  const [isTruncated, setTruncated] = useState(false);
  return (
    <Tooltip content={isTruncated ? text : ''}>
      <span
        className={styles.label}
        onPointerEnter={({ currentTarget: { scrollWidth, clientWidth } }) =>
          setTruncated(scrollWidth > clientWidth + 1)
        }
      >
        {text}
      </span>
    </Tooltip>
  );
}

interface TabChipProps {
  tab: TabStripItem;
  isActive: boolean;
  panelId: string | undefined;
  onSelect(): void;
  onClose(): void;
  /** Called for keys that the tab does not handle, such as arrow keys. */
  onKeyDown(event: KeyboardEvent): void;
}

const CloseTab = ({ tab, onClose }: Pick<TabChipProps, 'tab' | 'onClose'>) =>
  tab.closable === false ? null : (
    <button
      type="button"
      className={styles.close}
      aria-label={`关闭${tab.label}`}
      tabIndex={-1}
      onClick={(event) => {
        event.stopPropagation();
        onClose();
      }}
    >
      <X size={16} aria-hidden />
    </button>
  );

function TabChip({ tab, isActive, panelId, onSelect, onClose, onKeyDown }: TabChipProps) {
  const canClose = tab.closable !== false;
  const style: CSSProperties & Record<`--${string}`, string> =
    isActive && tab.activeTextColor ? { '--tab-ink': tab.activeTextColor } : {};
  return (
    <div
      role="tab"
      tabIndex={isActive ? 0 : -1}
      aria-label={tab.label}
      aria-selected={isActive}
      aria-controls={isActive ? panelId : undefined}
      className={styles.tab}
      style={style}
      onClick={() => isActive || onSelect()}
      onAuxClick={(event) => event.button === 1 && canClose && onClose()}
      onKeyDown={(event) => {
        if (event.target !== event.currentTarget) return;
        if (event.key === 'Enter' || event.key === ' ') {
          event.preventDefault();
          if (!isActive) onSelect();
        } else if (event.key === 'Delete' && canClose) onClose();
        else onKeyDown(event);
      }}
    >
      {iconOf(tab)}
      <Label text={tab.label} />
      <CloseTab tab={tab} onClose={onClose} />
    </div>
  );
}

/** The tab bar of a panel with several documents. Tabs that do not fit are listed in a menu. */
export function TabStrip<Tab extends TabStripItem>(props: TabStripProps<Tab>) {
  const { tabs, activeKey, label, onSelect, onCloseTab, onClose, panelId } = props;
  const area = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [isListOpen, setListOpen] = useState(false);
  useOnLayout(area, (event) => setWidth(event.nativeEvent.layout.width));
  const active = tabs.some(({ key }) => key === activeKey) ? activeKey : (tabs[0]?.key ?? '');
  const { visible, hidden } = fitTabs(tabs, active, width);

  const focusNeighbour = (event: KeyboardEvent, index: number) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step || event.target !== event.currentTarget) return;
    event.preventDefault();
    const chips = area.current?.querySelectorAll<HTMLElement>('[role=tab]');
    chips?.[(index + step + chips.length) % chips.length]?.focus();
  };
  /** Moves the focus to the active tab if the change removed the focused element. */
  const changeAndKeepFocus = (change: () => void) => {
    flushSync(change);
    if (document.activeElement === document.body)
      area.current?.querySelector<HTMLElement>('[aria-selected=true]')?.focus();
  };
  const closeTab = (tab: Tab) => {
    setListOpen(false);
    changeAndKeepFocus(() => onCloseTab(tab));
  };
  const chip = (tab: Tab, index: number) => (
    <TabChip
      tab={tab}
      isActive={tab.key === active}
      panelId={panelId}
      onSelect={() => changeAndKeepFocus(() => onSelect(tab.key))}
      onClose={() => closeTab(tab)}
      onKeyDown={(event) => focusNeighbour(event, index)}
    />
  );

  return (
    <div className={styles.strip}>
      <div ref={area} className={styles.area} role="tablist" aria-label={label}>
        {visible.map((tab, index) =>
          tab.key === active ? (
            <div key={tab.key} className={styles.place} data-active>
              <FolderTabCurveShell tabColor="var(--c-bg-1)">{chip(tab, index)}</FolderTabCurveShell>
            </div>
          ) : (
            <div key={tab.key} className={styles.place}>
              {chip(tab, index)}
            </div>
          ),
        )}
        {hidden.length ? (
          <ActionMenu
            name={`其余 ${hidden.length} 个标签页`}
            open={isListOpen}
            onOpenChange={setListOpen}
            placement="bottom-end"
            width={260}
            maxHeight={320}
            actions={hidden.map((tab) => ({
              key: tab.key,
              label: tab.label,
              picture: iconOf(tab),
              note: <CloseTab tab={tab} onClose={() => closeTab(tab)} />,
              run: () => onSelect(tab.key),
            }))}
          >
            {(trigger) => (
              <GeneralPressable
                {...trigger}
                className={styles.button}
                accessibilityLabel={`其余 ${hidden.length} 个标签页`}
              >
                <Ellipsis size={16} aria-hidden />
              </GeneralPressable>
            )}
          </ActionMenu>
        ) : null}
      </div>
      {onClose ? (
        <button type="button" className={styles.button} aria-label="关闭面板" onClick={onClose}>
          <X size={16} aria-hidden />
        </button>
      ) : null}
    </div>
  );
}
