import { Button } from '@/design/controls/button';
import type { OutreachEmailRecord } from '../../../model/email-record';
import styles from './detail.module.css';
import { useCopyEmail } from './use-copy-email';

interface ReplySummaryProps {
  record: OutreachEmailRecord;
  onOpenCompany: () => void;
}

/** The service's summary of a customer's reply and its advice, with general texts if they are missing. */
export function ReplySummary({ record, onOpenCompany }: ReplySummaryProps) {
  const copy = useCopyEmail(record.contact_email);
  const { is_auto_reply: isAutoReply = false } = record;
  const insight = record.reply_insight ?? {};
  const badge = insight.intent_label || (isAutoReply ? '自动回复 / 休假离开' : '客户已回复 · 待跟进');
  const summary =
    insight.summary ||
    record.reply_preview ||
    '客户已回复该封开发信，请结合下方回复正文核对细节并推进下一步跟进。';
  const advice =
    insight.next_suggestion ||
    (isAutoReply
      ? '先关注自动回复中的返岗时间或替代联系人，待对方返岗后再续跟。'
      : '建议前往客户详情核对历史触达记录并安排人工接管回复。');
  return (
    <section className={styles.summary} aria-label="客户回复总结与后续建议">
      <h3>
        客户回复总结与后续建议<span>{badge}</span>
      </h3>
      <p>{summary}</p>
      {insight.requirements?.length ? (
        <ul>
          {insight.requirements.map((text, index) => (
            // Texts are not unique.
            <li key={index}>{text}</li>
          ))}
        </ul>
      ) : null}
      <p>
        <b>建议：</b>
        {advice}
      </p>
      <div>
        <Button tone="primary" size="small" onClick={onOpenCompany}>
          前往客户详情
        </Button>
        {record.contact_email ? (
          <Button size="small" onClick={() => void copy()}>
            复制客户邮箱
          </Button>
        ) : null}
      </div>
    </section>
  );
}
