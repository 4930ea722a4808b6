import { Building2, ChevronRight, Clock, Send } from 'lucide-react';
import { Tooltip } from '@/design/controls/tooltip';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { EmailRecordStatusPill } from '../../record/EmailRecordStatusPill';
import { formatEmailRecordLatestActionTime } from '../../record/latest-action';
import { formatEmailRecordTime } from '../../record/time';
import styles from './mail-row.module.css';

interface MailRowProps {
  record: OutreachEmailRecord;
  isSelected: boolean;
  /** For a moment, after the list has scrolled to this row. */
  isHighlighted: boolean;
  /** Whether the tab key reaches this row; the others are reached with arrow keys. */
  isTabStop: boolean;
  onSelect: (record: OutreachEmailRecord) => void;
}

/** The bounce reason, else the customer's reply, else the mail's summary. */
function resolvePreview(record: OutreachEmailRecord): string {
  if (record.bounced) return record.bounce_reason || '投递失败';
  return (record.replied && record.reply_preview) || record.summary || record.day_title || '';
}

export function MailRow({ record, isSelected, isHighlighted, isTabStop, onSelect }: MailRowProps) {
  const { company_name = '', subject = '', status, status_label, reply_unread: isUnread = false } = record;
  const text = resolvePreview(record);
  const name = `${company_name} ${subject} ${status_label ?? ''}${isUnread ? '，有未读客户回复' : ''}`;
  return (
    <button
      type="button"
      className={styles.row}
      aria-label={name}
      aria-current={isSelected || undefined}
      tabIndex={isTabStop ? undefined : -1}
      data-sw-ring="inset"
      data-record={record.record_id}
      data-unread={isUnread || undefined}
      data-highlighted={isHighlighted || undefined}
      onClick={() => onSelect(record)}
    >
      <span className={styles.content}>
        <span className={styles.top}>
          <EmailRecordStatusPill status={status} label={status_label} />
          {isUnread ? (
            <Tooltip content="客户已回复、你还没查看；点开这行就标为已读">
              <EmailRecordStatusPill status="unread" label="未读回复" variant="solid" dot />
            </Tooltip>
          ) : null}
          <Building2 size={14} aria-hidden />
          <b title={company_name}>{company_name}</b>
          <time>更新时间 {formatEmailRecordLatestActionTime(record)}</time>
        </span>
        <span className={styles.subject}>
          <span>{subject || '（无主题）'}</span>
          {record.sequence_no ? <small>第 {record.sequence_no} 封</small> : null}
        </span>
        {text ? <span className={styles.preview}>{text}</span> : null}
        <span className={styles.facts}>
          <span>
            <Clock size={12} aria-hidden />
            发信 {formatEmailRecordTime(record.sent_at)}
          </span>
          {record.agent_name ? (
            <span className={styles.agent}>
              <Send size={12} aria-hidden />
              <span className="sw-one-line">{record.agent_name}</span>
            </span>
          ) : null}
          {record.contact_email ? <span className={styles.recipient}>To: {record.contact_email}</span> : null}
        </span>
      </span>
      <ChevronRight size={16} aria-hidden />
    </button>
  );
}
