import { PanelEdge } from '@/design/controls/resize-handle';
import { CustomerTagTabs, type CustomerTabItem } from '@/design/controls/tabs';
import { useBackHandler } from '@/design/overlay';
import { useScreenFlag } from '@/design/theme';
import { fitSidePanel, sidePanelWidths } from './panel-width';
import styles from './workspace.module.css';

interface Props {
  tabs: readonly CustomerTabItem[];
  activeKey: string | null;
  onActiveKeyChange: (key: string) => void;
  onCloseTab: (key: string) => void;
  onCloseAll: () => void;
  /** Null until the user has resized the panel. */
  chosenWidth: number | null;
  onWidthChange: (width: number) => void;
}

/** The panel beside the list, with tabs for the chat and open companies. */
export function AudienceSidePanel(props: Props) {
  const { tabs, activeKey, chosenWidth } = props;
  const windowWidth = useScreenFlag((screen) => screen.width);
  const width = fitSidePanel(chosenWidth, windowWidth);
  useBackHandler(tabs.length > 0, props.onCloseAll);
  if (!tabs.length) return null;
  return (
    <aside className={styles.panel} style={{ width }} aria-label="对话与客户详情">
      <PanelEdge
        className={styles.edge}
        width={width}
        limits={() => sidePanelWidths(window.innerWidth)}
        onSettled={props.onWidthChange}
      />
      <CustomerTagTabs
        tabs={tabs}
        activeKey={activeKey}
        onActiveKeyChange={props.onActiveKeyChange}
        onCloseTab={({ key }) => props.onCloseTab(key)}
        onClose={props.onCloseAll}
      />
    </aside>
  );
}
