import { useEffect } from 'react';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { CustomerTagTabs } from '@/design/controls/tabs';
import { useOverlay } from '@/design/overlay';
import { useTabLabels } from '@/prospects/store/use-company';
import type { SidePanelProps } from './props';
import { forgetScroll, TabScrollContext, tabScrollKey } from './tab-scroll';
import styles from './panel.module.css';
import { PanelFrame } from './PanelFrame';
import { AgentEditor } from './slots';
import { TAB_VIEWS, TabContent } from './TabContent';
import { PANEL_LABEL } from './tabs';
import type { ChatCardSidebar } from './use-chat-card-sidebar';

interface Props {
  chatWindow: SidePanelProps;
  panel: ChatCardSidebar;
}

/** Shows the open results beside the chat, or the settings of its agent. */
export function ChatCardRightPanel({ chatWindow, panel }: Props) {
  const { state, dispatch, onPhone, panelFocus } = panel;
  const { agentId, slidesIn } = state;
  if (agentId !== null) {
    const close = () => dispatch({ type: 'close agent' });
    const editor = (
      <ContentErrorBoundary fills text="这里的内容无法显示" key={agentId}>
        <AgentEditor agentId={agentId} onClose={close} isSheet={onPhone} />
      </ContentErrorBoundary>
    );
    if (onPhone) return editor;
    return (
      <PanelFrame slidesIn={slidesIn} label="智能体配置" restoreFocus={panelFocus.restore}>
        {editor}
      </PanelFrame>
    );
  }
  if (onPhone) return <ResultSheet chatWindow={chatWindow} panel={panel} />;
  return (
    <PanelFrame
      slidesIn={slidesIn}
      label="结果面板"
      restoreFocus={panelFocus.restore}
      onEscape={() => dispatch({ type: 'close' })}
    >
      <Tabs chatWindow={chatWindow} panel={panel} />
    </PanelFrame>
  );
}

function Tabs({ chatWindow, panel }: Props) {
  const { chatId, tabs, activeKey, visit } = panel.state;
  const { dispatch, panelFocus } = panel;
  const labels = useTabLabels(tabs);
  // The active tab takes the focus once after each press that opens a result, also in a panel that was open before.
  useEffect(() => {
    if (!panelFocus.consumeFocusRequest()) return;
    const tabElement = document.querySelector<HTMLElement>(
      `[role=tablist][aria-label=${PANEL_LABEL}] [aria-selected=true]`,
    );
    tabElement?.focus({ preventScroll: true });
  });
  return (
    <CustomerTagTabs
      label={PANEL_LABEL}
      activeKey={activeKey}
      tabs={tabs.map((tab, index) => ({
        icon: TAB_VIEWS[tab.kind].icon,
        activeTextColor: TAB_VIEWS[tab.kind].color,
        key: tab.key,
        label: labels[index] ?? tab.label,
        content: (
          // Tabs can stay open when another chat opens. The new `visit` then resets their content.
          <ContentErrorBoundary fills text="这里的内容无法显示" key={visit}>
            <TabScrollContext value={tabScrollKey(chatId, tab.key)}>
              <TabContent tab={tab} chatWindow={chatWindow} panel={panel} />
            </TabScrollContext>
          </ContentErrorBoundary>
        ),
      }))}
      onActiveKeyChange={(key) => dispatch({ type: 'activate', key })}
      onCloseTab={({ key }) => {
        forgetScroll(tabScrollKey(chatId, key));
        dispatch({ type: 'close tab', key });
      }}
      onClose={() => dispatch({ type: 'close' })}
    />
  );
}

/** Shows the results as a bottom sheet on narrow screens. */
function ResultSheet(props: Props) {
  const { state, dispatch } = props.panel;
  const list = state.tabs.find(({ kind }) => kind === 'prospects');
  const activeTab = state.tabs.find(({ key }) => key === state.activeKey);
  const showsCompany = activeTab && 'companyId' in activeTab && activeTab.companyId !== undefined;
  // Going back from a company, or from an analysis or report of it, activates the list of prospects.
  useOverlay({
    open: list !== undefined && showsCompany === true,
    kind: 'dialog',
    onEscape: () => list && dispatch({ type: 'activate', key: list.key }),
  });
  return (
    <GeneralModal
      visible
      fromBottom
      accessibilityLabel={PANEL_LABEL}
      showButton={false}
      contentPadding={0}
      onClose={() => dispatch({ type: 'close' })}
      formContent={
        <div className={styles.sheet}>
          <Tabs {...props} />
        </div>
      }
    />
  );
}
