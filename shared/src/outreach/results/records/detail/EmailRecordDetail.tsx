import { ArrowLeft, Send } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import type { OutreachEmailRecord } from '../../../model/email-record';
import styles from './detail.module.css';
import { DetailHeader } from './DetailHeader';
import { ReplySummary } from './ReplySummary';
import { DEFAULT_VIEW, Timeline } from './Timeline';

const LOADING_BARS = [
  { width: '70%', height: 18 },
  { width: '45%', height: 18 },
  { width: '100%', height: 48 },
  { width: '100%', height: 120 },
  { width: '100%', height: 120 },
];

interface EmailRecordDetailProps {
  record: OutreachEmailRecord | null;
  loading: boolean;
  error: string | null;
  /** The mail replaces the list and has a back button. */
  compact: boolean;
  onBack: () => void;
  onOpenCompany: (companyId: number, name: string) => void;
  onRetry: () => void;
}

/** One mail with its recipient, timeline and replies. */
export function EmailRecordDetail(props: EmailRecordDetailProps) {
  const { record, loading, error, compact, onBack, onOpenCompany, onRetry } = props;
  // Kept for the next mail too.
  const [view, setView] = useState(DEFAULT_VIEW);
  if (record) {
    const openCompany = () => onOpenCompany(record.company_basic_id, record.company_name ?? '');
    return (
      <article data-select-all className={styles.card} aria-label={record.subject || '（无主题）'}>
        <DetailHeader record={record} onBack={compact ? onBack : null} onOpenCompany={openCompany} />
        {record.replied ? <ReplySummary record={record} onOpenCompany={openCompany} /> : null}
        <Timeline
          record={record}
          view={view}
          onViewChange={(change) => setView((current) => ({ ...current, ...change }))}
        />
      </article>
    );
  }
  const back = compact ? (
    <Button tone="quiet" size="small" Icon={ArrowLeft} onClick={onBack}>
      返回发信记录
    </Button>
  ) : null;
  if (loading)
    return (
      <div className={styles.card}>
        {back}
        <div className={styles.skeleton} aria-hidden>
          {LOADING_BARS.map((size, index) => (
            <i key={index} style={size} />
          ))}
        </div>
        <p className={styles.loading} role="status">
          <Spinner size={16} />
          加载发信详情...
        </p>
      </div>
    );
  return (
    <div className={styles.card}>
      {back}
      {error ? (
        <LoadFailure fills text={error} onRetry={onRetry} />
      ) : (
        <div className={styles.none}>
          <Send size={28} strokeWidth={1.4} aria-hidden />
          <h3>选择一封邮件查看详情</h3>
          <p>左侧列表支持按客户、发信邮箱、状态筛选</p>
        </div>
      )}
    </div>
  );
}
