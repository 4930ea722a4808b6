import { Mail } from 'lucide-react';
import { useRef, useState } from 'react';
import { loadedData } from '@/core/reading';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { useOnLayout } from '@/design/controls/layout-event';
import { toUserMessage } from '@/core/errors';
import { useBackHandler } from '@/design/overlay';
import { useResponsive } from '@/design/theme';
import { OutreachBackToWorkbenchButton } from '../../parts/OutreachBackToWorkbenchButton';
import { useOutreachV2Features } from '../../state/features';
import type { OutreachEmailRecordsPanelProps } from '../../workbench/shell/props';
import { formatUnreadReplyHint, resolveHiddenUnreadReplyCount } from '../record/counts';
import { ViewTitle } from '../ViewTitle';
import { EmailRecordDetail } from './detail/EmailRecordDetail';
import { FilterBar } from './FilterBar';
import { formatSummary } from './labels';
import { resolveEmailRecordsLayout } from './layout';
import { EmailRecordsList } from './list/EmailRecordsList';
import styles from './records.module.css';
import { useArrowKeys } from './use-arrow-keys';
import { useRecords, type Records } from './use-records';

/** The list of sent mails with the details and replies of the selected one. */
export function OutreachEmailRecordsPanel(props: OutreachEmailRecordsPanelProps) {
  const { emailRecordsEnabled, loading, error, refresh } = useOutreachV2Features();
  if (loading) return <LoadingComponent isModal={false} displayText="" />;
  if (emailRecordsEnabled) return <Panel {...props} />;
  return error === null ? (
    <div className={styles.gate}>
      <Mail size={28} strokeWidth={1.4} aria-hidden />
      发信记录正在灰度中，稍后再来看看
    </div>
  ) : (
    <LoadFailure fills text={`发信记录加载失败\n${error}`} onRetry={refresh} />
  );
}

/**
 * The results of the period, and the number of unread replies to the mails that match the filter. Pressing it shows all unread replies of
 * the selected assistants.
 */
function Summary({ records }: { records: Records }) {
  const { response, filter, failure, showUnread } = records;
  const unreadCount = response?.unread_reply_count ?? 0;
  return (
    <p>
      <span>{failure ? '—' : formatSummary(response, filter)}</span>
      {unreadCount > 0 ? (
        <>
          <span>·</span>
          <button
            type="button"
            className={styles.unreadLink}
            aria-label={`查看${formatUnreadReplyHint(unreadCount)}`}
            onClick={showUnread}
          >
            {formatUnreadReplyHint(unreadCount)}
          </button>
        </>
      ) : null}
    </p>
  );
}

/** Links to unread replies that the filter hides. */
function HiddenRepliesHint({ records }: { records: Records }) {
  const { response, totalUnreadCount, showUnreadOfAllAgents } = records;
  if (!response) return null;
  const count = resolveHiddenUnreadReplyCount(response.unread_reply_count ?? 0, totalUnreadCount ?? 0);
  return count > 0 ? (
    <button
      type="button"
      className={styles.hint}
      aria-label={`当前筛选外还有${formatUnreadReplyHint(count)}，点击查看`}
      onClick={showUnreadOfAllAgents}
    >
      当前筛选外还有 {formatUnreadReplyHint(count)}
      <b>查看</b>
    </button>
  ) : null;
}

function Panel(props: OutreachEmailRecordsPanelProps) {
  const { agentIds, onAgentIdsChange, onOpenProspectDetail, onBackToWorkbench } = props;
  const records = useRecords(props);
  const { response, selectedRecordId, detail, failure } = records;

  const panel = useRef<HTMLElement>(null);
  const [panelWidth, setPanelWidth] = useState(0);
  useOnLayout(panel, ({ nativeEvent: { layout: box } }) => {
    if (box.width > 0) setPanelWidth(Math.round(box.width));
  });
  const { width: windowWidth, height: windowHeight, isMobile, isMobileWeb } = useResponsive();
  const isPhone = isMobile || isMobileWeb;
  const layout = resolveEmailRecordsLayout({ isPhone, windowWidth, windowHeight, panelWidth });
  const { isCompact, isShortViewport, listPaneWidth } = layout;
  const hasList = !isCompact || selectedRecordId === null;
  const hasDetail = !isCompact || selectedRecordId !== null;
  useBackHandler(!hasList, records.close);
  const rows = useRef<HTMLDivElement>(null);
  useArrowKeys(rows, !isCompact, records);

  /** Takes the assistant from the open mail or from another mail to the same company. */
  const openCompany = (companyId: number, name: string) => {
    const mails = [...(detail.state === 'data' ? [detail.data] : []), ...(response?.items ?? [])];
    const mail = mails.find(({ company_basic_id, agent_id }) => company_basic_id === companyId && agent_id);
    onOpenProspectDetail(companyId, name, mail?.agent_id ?? null);
  };
  const detailView = (
    <EmailRecordDetail
      record={loadedData(detail) ?? null}
      loading={detail.isLoading}
      error={detail.failure ? toUserMessage(detail.failure, { fallback: '加载发信详情失败' }).message : null}
      compact={isCompact}
      onBack={records.close}
      onOpenCompany={openCompany}
      onRetry={() => void detail.retry()}
    />
  );
  // On phones a mail also replaces the header and the filters.
  if (isPhone && selectedRecordId !== null)
    return (
      <section ref={panel} className={styles.panel} aria-label="发信记录">
        {detailView}
      </section>
    );
  return (
    <section
      ref={panel}
      className={styles.panel}
      data-short={isShortViewport || undefined}
      aria-label="发信记录"
    >
      <header className={styles.head}>
        {isShortViewport ? null : <ViewTitle onBack={onBackToWorkbench}>发信记录</ViewTitle>}
        <Summary records={records} />
        {isShortViewport ? <OutreachBackToWorkbenchButton compact onPress={onBackToWorkbench} /> : null}
      </header>
      <FilterBar records={records} layout={layout} agentIds={agentIds} onAgentIdsChange={onAgentIdsChange} />
      {failure ? (
        <LoadFailure
          fills
          text={toUserMessage(failure, { fallback: '加载发信记录失败' }).message}
          onRetry={records.retry}
        />
      ) : (
        <div className={styles.panes}>
          {hasList ? (
            <div className={styles.list} style={isCompact ? undefined : { flex: `0 0 ${listPaneWidth}px` }}>
              <HiddenRepliesHint records={records} />
              <EmailRecordsList
                records={records}
                rowsRef={rows}
                hasArrowKeys={!isCompact}
                isShortViewport={isShortViewport}
              />
            </div>
          ) : null}
          {hasDetail ? <div className={styles.detail}>{detailView}</div> : null}
        </div>
      )}
    </section>
  );
}
