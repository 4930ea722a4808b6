import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { PanelEdge } from '@/design/controls/resize-handle';
import { CustomerTagTabs } from '@/design/controls/tabs';
import { getLocalImageSource } from '@/platform/local-image';
import { ReportPreviewSidebar } from '@/reports/panel/ReportPreviewSidebar';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { CompanyDetailScopedContent } from '../../shared-parts';
import { useCompany, useTabLabels } from '../../store/use-company';
import type { DetailTab } from './detail-tabs';
import styles from './detail.module.css';
import { detailPanelLimits, fitDetailPanel } from './panel-width';
import type { DetailPanelState } from './use-detail-panel';

interface DetailPanelProps {
  panel: DetailPanelState;
  /** Width of list and panel; 0 until it is measured. */
  pageWidth: number;
  fromChat: ChatId | null;
  onOpenComposer: (request: ChatComposerRequest) => void;
}

const LABEL = '打开的潜客';
const COMPANY_COLOR = '#fc83bc';
const reportStyle = () => ({
  activeTextColor: '#7fceff',
  icon: <img src={getLocalImageSource('customer/doc_type_3x.png').uri} width={16} height={16} alt="" />,
});

/** The resizable panel with open companies, chats and reports beside the list. */
export function DetailPanel(props: DetailPanelProps) {
  const [width, setWidth] = useState<number | null>(null);
  if (!props.panel.tabs.length || !props.pageWidth) return null;
  return <Panel {...props} width={fitDetailPanel(width, props.pageWidth)} onWidth={setWidth} />;
}

interface PanelProps extends DetailPanelProps {
  width: number;
  onWidth: (width: number) => void;
}
function Panel({ panel, pageWidth, width, onWidth, ...contentProps }: PanelProps) {
  const { panelFocus } = panel;
  const labels = useTabLabels(panel.tabs);
  const box = useRef<HTMLElement>(null);
  const { restore } = panelFocus;
  // Restores the focus before the panel is removed from the page.
  useLayoutEffect(() => restore, [restore]);
  useEffect(() => {
    if (!panelFocus.consumeFocusRequest()) return;
    const activeTab = box.current?.querySelector<HTMLElement>(`[role=tablist] [aria-selected=true]`);
    activeTab?.focus({ preventScroll: true });
  });
  return (
    <aside
      ref={box}
      className={styles.panel}
      data-closing={panel.isClosing || undefined}
      style={{ width }}
      aria-label="潜客详情"
    >
      <PanelEdge width={width} limits={() => detailPanelLimits(pageWidth)} onSettled={onWidth} />
      <div className={styles.card}>
        <CustomerTagTabs
          label={LABEL}
          activeKey={panel.activeKey}
          tabs={panel.tabs.map((tab, index) => ({
            key: tab.key,
            label: labels[index] ?? tab.label,
            ...(tab.kind === 'report' ? reportStyle() : { activeTextColor: COMPANY_COLOR }),
            content: (
              <ContentErrorBoundary fills text="这里的内容无法显示">
                <Content tab={tab} panel={panel} {...contentProps} />
              </ContentErrorBoundary>
            ),
          }))}
          onActiveKeyChange={panel.activate}
          onCloseTab={({ key }) => panel.closeTab(key)}
          onClose={panel.close}
        />
      </div>
    </aside>
  );
}

type ContentProps = Omit<DetailPanelProps, 'pageWidth'> & { tab: DetailTab };

function Content({ tab, panel, fromChat, onOpenComposer }: ContentProps) {
  const { companyId, label } = tab;
  const company = useCompany(companyId, undefined);
  if (tab.kind === 'report')
    return (
      <ReportPreviewSidebar
        explicitReportKey={tab.file.key ?? ''}
        sourceChatId={tab.file.chat_id}
        hideResizeHandle
        onClose={() => panel.closeTab(tab.key)}
      />
    );
  return (
    <CompanyDetailScopedContent
      company={company ?? { id: companyId, ...(tab.kind === 'company' && { display_name: label }) }}
      initialChatId={tab.kind === 'chat' ? tab.chatId : fromChat}
      editRequestId={tab.kind === 'company' ? tab.editRequestId : undefined}
      analysisRequestId={tab.kind === 'chat' ? tab.analysisRequestId : undefined}
      onOpenReportPreviewTab={(file) => panel.openReport(companyId, file)}
      onOpenChatComposer={onOpenComposer}
    />
  );
}
