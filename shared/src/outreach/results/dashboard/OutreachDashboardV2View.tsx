import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { useOnLayout } from '@/design/controls/layout-event';
import { useResponsive } from '@/design/theme';
import { HighlightFlash } from '../../parts/HighlightFlash';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import { EmailRecordsPeriodPicker } from '../../parts/EmailRecordsPeriodPicker';
import type { OutreachDashboardV2ViewProps } from '../../workbench/shell/props';
import { AssistantFilter } from '../AssistantFilter';
import { ViewTitle } from '../ViewTitle';
import { ActionCards, KpiCards } from './Cards';
import { Companies } from './Companies';
import styles from './dashboard.module.css';
import { ExportMenu } from './ExportMenu';
import { resolveDashboardLayout } from './layout';
import { DASHBOARD_PERIOD_OPTIONS } from './query';
import { Sequence } from './Sequence';
import { TimingCard } from './TimingCard';
import { TrendCard } from './TrendCard';
import { useDashboard } from './use-dashboard';

/** The dashboard of the assistants' mails. Figures in cards and tables link to the mails or companies they count. */
export function OutreachDashboardV2View(props: OutreachDashboardV2ViewProps) {
  const { agentIds, onAgentIdsChange, onOpenProspectDetail, onBackToWorkbench, onDrill, onScrollToY } = props;
  const dashboard = useDashboard(agentIds);
  const { agents, period, figures, filter, changeFilter, showCompanies, error, isLoading } = dashboard;

  const frame = useRef<HTMLElement>(null);
  const companyList = useRef<HTMLDivElement>(null);
  const [containerWidth, setWidth] = useState(0);
  useOnLayout(frame, ({ nativeEvent: { layout: box } }) => {
    if (box.width > 0) setWidth(Math.round(box.width));
  });
  const { width: windowWidth, isMobile, isMobileWeb } = useResponsive();
  const layout = resolveDashboardLayout({ isPhone: isMobile || isMobileWeb, windowWidth, containerWidth });

  /** Incremented to scroll to the list of companies and highlight it. */
  const [highlightNonce, setHighlightNonce] = useState(0);
  const scrollToCompanies = useEffectEvent(() =>
    onScrollToY(Math.max(0, (companyList.current?.offsetTop ?? 0) - 8)),
  );
  useEffect(() => {
    if (highlightNonce) scrollToCompanies();
  }, [highlightNonce]);
  /** Opens the mails or companies that a figure counts. The companies are listed below, all else is in other tabs. */
  const drill = (target: OutreachDashboardDrill | undefined) => {
    if (!target) return;
    if (target.tab !== 'dashboard' || !target.company_status) return onDrill(target);
    showCompanies(target.company_status);
    setHighlightNonce(highlightNonce + 1);
  };

  const isAll = !period || period.kind === 'all';
  const periodLabel = (!isAll && period.selector_label) || '全部';
  const defaultSubtitle = agentIds.length ? '看这个助手这段时间的发信效果' : '看全部助手这段时间的发信效果';
  return (
    <section ref={frame} className={styles.dashboard} aria-label="数据看板">
      <header className={styles.header} data-stacked={layout.isCompactHeader || undefined}>
        <div>
          <ViewTitle onBack={onBackToWorkbench}>数据看板</ViewTitle>
          <p>{figures?.subtitle || defaultSubtitle}</p>
        </div>
        <div className={styles.tools}>
          <EmailRecordsPeriodPicker
            value={filter}
            label={periodLabel}
            options={DASHBOARD_PERIOD_OPTIONS}
            busy={isLoading}
            // Only a custom period has days of its own.
            onChange={(change) => changeFilter({ start: '', end: '', ...change })}
          />
          <ExportMenu
            counts={figures?.export}
            periodLabel={periodLabel}
            isExporting={dashboard.isExporting}
            onExport={(kind) => void dashboard.exportFile(kind)}
          />
        </div>
      </header>
      {agents?.length ? (
        <AssistantFilter agents={agents} selectedIds={agentIds} onChange={onAgentIdsChange} />
      ) : null}
      {figures ? (
        <div className={styles.figures} data-waits={dashboard.isOutdated || undefined} aria-busy={isLoading}>
          {error ? (
            <p className={styles.error} role="alert">
              {error}
            </p>
          ) : null}
          <KpiCards kpis={figures.kpis} showsDelta={!isAll} columns={layout.kpiColumns} onDrill={drill} />
          {figures.actions?.length ? (
            <>
              <h3 className={styles.heading}>需要我处理</h3>
              <ActionCards actions={figures.actions} columns={layout.actionColumns} onDrill={drill} />
            </>
          ) : null}
          <p className={styles.recent}>
            最近建联：{figures.recent_connections?.text}
            <button
              type="button"
              className={styles.link}
              onClick={() => drill({ tab: 'dashboard', company_status: 'connected' })}
            >
              查看全部 →
            </button>
          </p>
          <Sequence data={figures} onDrill={drill} />
          <div className={styles.charts} data-stacked={layout.chartsStacked || undefined}>
            {figures.trend ? (
              <TrendCard
                trend={figures.trend}
                periodLabel={periodLabel}
                grain={filter.trendGrain === 'auto' ? figures.trend.grain : filter.trendGrain}
                // Keeps the page of the companies below, which do not change with it.
                onGrainChange={(trendGrain) => changeFilter({ trendGrain, companyPage: filter.companyPage })}
              />
            ) : null}
            {figures.timing ? <TimingCard timing={figures.timing} /> : null}
          </div>
          <div ref={companyList}>
            <HighlightFlash nonce={highlightNonce}>
              <Companies
                data={figures}
                dashboard={dashboard}
                isStacked={layout.isCompactFilters}
                onDrill={drill}
                onOpen={({ company_basic_id, company_name, agent_id }) =>
                  onOpenProspectDetail(company_basic_id, company_name, agent_id ?? null)
                }
              />
            </HighlightFlash>
          </div>
        </div>
      ) : isLoading ? (
        <LoadingComponent isModal={false} displayText="加载数据看板..." />
      ) : (
        <LoadFailure fills text={error || '加载数据看板失败'} onRetry={dashboard.retry} />
      )}
    </section>
  );
}
