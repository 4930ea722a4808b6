import { Eye, Reply, TriangleAlert } from 'lucide-react';
import styles from './mail-marks.module.css';

/** The tracking state of a sent mail. */
export interface EmailTrackingBadgeSpec {
  kind: 'opened' | 'replied' | 'bounced' | 'unopened';
  label: string;
}
const ICONS = { opened: Eye, replied: Reply, bounced: TriangleAlert, unopened: null };

export function OutreachEmailTrackingBadge({ spec }: { spec: EmailTrackingBadgeSpec | null | undefined }) {
  if (!spec) return null;
  const Icon = ICONS[spec.kind];
  return (
    <span className={styles.badge} data-kind={spec.kind}>
      {Icon ? <Icon size={12} aria-hidden /> : null}
      {spec.label}
    </span>
  );
}
