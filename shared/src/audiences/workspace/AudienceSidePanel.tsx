import { useRef } from 'react';
import { ResizeHandle } from '@/design/controls/resize-handle';
import { CustomerTagTabs, type CustomerTabItem } from '@/design/controls/tabs';
import { useStepIn } from '@/design/overlay';
import { useScreenFlag } from '@/design/theme';
import { fitSidePanel, sidePanelWidths } from './panel-width';
import styles from './workspace.module.css';

interface Props {
  tabs: readonly CustomerTabItem[];
  activeKey: string | null;
  onActiveKeyChange: (key: string) => void;
  onCloseTab: (key: string) => void;
  onCloseAll: () => void;
  /** Null until somebody has drawn it wider or narrower. */
  chosenWidth: number | null;
  onWidthChange: (width: number) => void;
}

/** Chat and companies beside the list. */
export function AudienceSidePanel(props: Props) {
  const { tabs, activeKey, chosenWidth } = props;
  const windowWidth = useScreenFlag((screen) => screen.width);
  const box = useRef<HTMLElement>(null);
  const width = fitSidePanel(chosenWidth, windowWidth);
  useStepIn(tabs.length > 0, props.onCloseAll);
  if (!tabs.length) return null;
  return (
    <aside ref={box} className={styles.panel} style={{ width }} aria-label="对话与客户详情">
      <ResizeHandle
        label="调整面板宽度"
        edge="left"
        hasGrip
        className={styles.edge}
        width={width}
        limits={() => sidePanelWidths(window.innerWidth)}
        // While it is drawn only the box changes; what stands in it is not drawn anew.
        onMove={(next) => {
          if (box.current) box.current.style.width = `${next}px`;
        }}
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
