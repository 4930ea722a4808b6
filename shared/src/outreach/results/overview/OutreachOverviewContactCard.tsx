import { Mail, ShieldCheck, Target, ThumbsDown } from 'lucide-react';
import type { CSSProperties } from 'react';
import styles from './contacts.module.css';

export interface OverviewContactCardSpec {
  /** The person's importance, as a label. */
  tier?: string | null | undefined;
  /** Selects the tier's colour; 0 and 1 are emphasised. */
  rank: number;
  name?: string | null | undefined;
  title?: string | null | undefined;
  email?: string | null | undefined;
  emailStatus?: string | null | undefined;
  play?: string | null | undefined;
  /** Why the person was not selected. */
  reason?: string | null | undefined;
  highlighted?: boolean | undefined;
}

export function OutreachOverviewContactCard({
  width,
  elevated = false,
  ...contact
}: OverviewContactCardSpec & { width?: CSSProperties['width']; elevated?: boolean }) {
  const [tier, email, play, reason] = [contact.tier, contact.email, contact.play, contact.reason].map(
    (text) => text?.trim(),
  );
  const heading = [contact.name?.trim(), contact.title?.trim()].filter(Boolean).join(' · ') || '—';
  return (
    <article
      className={styles.card}
      style={{ width }}
      data-highlighted={contact.highlighted || undefined}
      data-elevated={elevated || undefined}
    >
      <h4>
        {tier ? <em data-rank={Math.min(contact.rank, 2)}>{tier}</em> : null}
        <span title={heading}>{heading}</span>
      </h4>
      {email ? (
        <p className={styles.line}>
          <Mail size={14} aria-hidden />
          <b>邮箱</b>
          <span title={email}>{email}</span>
          {contact.emailStatus === 'valid' ? (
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
