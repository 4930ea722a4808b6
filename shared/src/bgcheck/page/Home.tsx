import { Sparkles } from 'lucide-react';
import { useRef, useState } from 'react';
import { formatQueueHint } from '../rules/queue';
import { useChecks } from '../state/context';
import { isFiltered } from '../state/record-pages';
import { InputCard } from './InputCard';
import styles from './page.module.css';
import { RecordSection, type RecordNavigation } from './RecordSection';
import { GuideToggle, ReportGuide } from './ReportGuide';

const HOME_DESCRIPTION = '输入公司名、官网域名或邮箱，一键生成包含企业概况、采购线索和风险信息的背调报告';
const FOOTER_HINT = '每家报告通常在 120 秒左右生成，数据来源合法合规';

/** The main view, with the input, the description of the reports and the records. */
export function Home(navigation: RecordNavigation) {
  const isQueueUnavailable = useChecks((state) => state.isQueueUnavailable);
  const queueHint = useChecks(({ queue }) => (queue || isQueueUnavailable ? formatQueueHint(queue) : ''));
  const loadQueue = useChecks((state) => state.loadQueue);
  // Until then it is unknown whether the user is new.
  const isLoaded = useChecks(({ records, hasFailed }) => records !== null || hasFailed);
  const isNewUser = useChecks(
    (state) => state.records?.length === 0 && !state.recordsLoading && !state.hasFailed && !isFiltered(state),
  );
  const [reportGuideExpanded, setReportGuideExpanded] = useState(false);
  const scroller = useRef<HTMLDivElement>(null);

  return (
    <section ref={scroller} className={styles.home} aria-label="客户背调">
      <div className={styles.column}>
        <header className={styles.head}>
          <span className={styles.eyebrow}>
            <Sparkles size={13} aria-hidden />
            智能客户背调
          </span>
          <h1>想了解哪家客户？</h1>
          <p>{HOME_DESCRIPTION}</p>
        </header>
        <InputCard />
        {isNewUser ? null : (
          <GuideToggle
            isReady={isLoaded}
            isOpen={reportGuideExpanded}
            onToggle={() => setReportGuideExpanded(!reportGuideExpanded)}
          />
        )}
        <p className={styles.queue} aria-label={queueHint || undefined}>
          {queueHint ? <span>{queueHint} · </span> : null}
          {isQueueUnavailable ? (
            <button type="button" className={styles.retry} onClick={() => void loadQueue()}>
              重试
            </button>
          ) : null}
          <span>{FOOTER_HINT}</span>
        </p>
        {isNewUser ? (
          <ReportGuide hasTitle />
        ) : (
          <RecordSection
            {...navigation}
            onPageTurned={() => scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })}
          />
        )}
      </div>
    </section>
  );
}
