import { ArrowLeft, Copy } from 'lucide-react';
import { Button, IconButton } from '@/design/controls/button';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { EmailRecordStatusPill } from '../../record/EmailRecordStatusPill';
import {
  formatEmailRecordLatestActionLabel,
  formatEmailRecordLatestActionTime,
} from '../../record/latest-action';
import { formatEmailRecordTime } from '../../record/time';
import styles from './detail.module.css';
import { formatContextLine, buildStatusChips } from './header-facts';
import { useCopyEmail } from './use-copy-email';

interface DetailHeaderProps {
  record: OutreachEmailRecord;
  /** Set if the mail replaces the list. */
  onBack: (() => void) | null;
  onOpenCompany: () => void;
}

export function DetailHeader({ record, onBack, onOpenCompany }: DetailHeaderProps) {
  const copy = useCopyEmail(record.contact_email);
  const sent = formatEmailRecordTime(record.sent_at);
  const latest = formatEmailRecordLatestActionTime(record);
  const label = formatEmailRecordLatestActionLabel(record);
  const contact = [record.contact_name, record.contact_title].filter(Boolean).join(' · ');
  const location = record.country_name || record.sent_timezone;
  const context = formatContextLine(record);
  const strategy = record.day_title || record.summary;
  return (
    <header className={styles.header}>
      {onBack ? (
        <Button tone="quiet" size="small" Icon={ArrowLeft} onClick={onBack}>
          返回发信记录
        </Button>
      ) : null}
      <div className={styles.title}>
        <h2>{record.subject || '（无主题）'}</h2>
        <EmailRecordStatusPill status={record.status} label={record.status_label} size="detail" />
        <Button size="small" onClick={onOpenCompany}>
          查看客户信息
        </Button>
      </div>
      <p className={styles.company}>
        <b>{record.company_name}</b>
        {location ? <span>· {location}</span> : null}
      </p>
      {sent || latest ? (
        <p className={styles.times}>
          发信 {sent || '—'} · 最新动作 {latest || '—'} · {label}
        </p>
      ) : null}
      <dl className={styles.parties}>
        {contact || record.contact_email ? (
          <>
            <dt>To</dt>
            <dd>
              {contact ? <span>{contact}</span> : null}
              {record.contact_email ? (
                <span className={styles.address}>
                  <span title={record.contact_email}>{record.contact_email}</span>
                  <IconButton label="复制收件邮箱" Icon={Copy} onClick={() => void copy()} />
                </span>
              ) : null}
            </dd>
          </>
        ) : null}
        {record.sender_email ? (
          <>
            <dt>From</dt>
            <dd>{record.sender_email}</dd>
          </>
        ) : null}
      </dl>
      {context ? <p className={styles.context}>{context}</p> : null}
      {strategy ? <p className={styles.strategy}>策略：{strategy}</p> : null}
      <div className={styles.chips}>
        {buildStatusChips(record).map(({ text, tone }) => (
          <span key={text} data-tone={tone}>
            {text}
          </span>
        ))}
        <small>时间为北京时间</small>
      </div>
    </header>
  );
}
