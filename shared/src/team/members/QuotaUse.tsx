import { getQuotaDisplayInfo } from '../member-quota';
import type { OrgMemberQuota } from '../types';
import styles from './members.module.css';

interface QuotaUseProps {
  quota: OrgMemberQuota | null | undefined;
  /** A label in the same line, which replaces the percentage. */
  title?: string;
}

/** The points a member has used this month. */
export function QuotaUse({ quota, title }: QuotaUseProps) {
  const { usedLabel, totalLabel, ratioLabel, percent, isHighUsage } = getQuotaDisplayInfo(quota);
  return (
    <span className={styles.quota} data-titled={title ? true : undefined}>
      <span>
        {title ? <b>{title}</b> : null}
        <span>
          {usedLabel} / {totalLabel}
        </span>
        {title ? null : <span>{ratioLabel}</span>}
      </span>
      <span className={styles.bar}>
        <i style={{ width: `${percent}%` }} data-high={isHighUsage || undefined} />
      </span>
    </span>
  );
}
