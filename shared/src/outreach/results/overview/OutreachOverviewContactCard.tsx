import { Mail, ShieldCheck, Target, ThumbsDown } from 'lucide-react';
import styles from './contacts.module.css';
import type { DiscardedOverviewContact, OverviewContact } from './data';

export interface OverviewContactCardSpec extends OverviewContact, DiscardedOverviewContact {
  /** Position among the selected contacts; selects the colour of `tier`. */
  rank?: number;
}

export function OutreachOverviewContactCard({
  width,
  elevated = false,
  ...contact
}: OverviewContactCardSpec & { width?: number; elevated?: boolean }) {
  const [tier, email, play, reason] = [contact.tier, contact.email, contact.play, contact.reason].map(
    (text) => text?.trim(),
  );
  const heading = [contact.name?.trim(), contact.title?.trim()].filter(Boolean).join(' · ') || '—';
  return (
    <article
      className={styles.card}
      style={{ width }}
      data-highlighted={contact.highlight || undefined}
      data-elevated={elevated || undefined}
    >
      <h4>
        {tier ? <em data-rank={contact.rank}>{tier}</em> : null}
        <span title={heading}>{heading}</span>
      </h4>
      {email ? (
        <p className={styles.line}>
          <Mail size={14} aria-hidden />
          <b>邮箱</b>
          <span title={email}>{email}</span>
          {contact.email_status === 'valid' ? (
            <small>
              <ShieldCheck size={13} aria-hidden />
              已验证
            </small>
          ) : null}
        </p>
      ) : null}
      {play ? (
        <p className={styles.approach}>
          <Target size={14} aria-hidden />
          <b>打法</b> {play}
        </p>
      ) : null}
      {reason ? (
        <p className={styles.reason}>
          <ThumbsDown size={14} aria-hidden />
          <b>未入选原因</b> {reason}
        </p>
      ) : null}
    </article>
  );
}
