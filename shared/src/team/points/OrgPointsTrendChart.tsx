import { Tooltip } from '@/design/controls/tooltip';
import { formatNumber } from '../member-quota';
import type { OrgPointsAnalytics } from './api';
import styles from './points.module.css';
import { formatAnalyticsMonthLabel } from './summary-texts';

const CHART_HEIGHT = 120;

/** Points used and received in each month, side by side. */
export function OrgPointsTrendChart({ months }: OrgPointsAnalytics['trend']) {
  const most = Math.max(0, ...months.flatMap((month) => [month.consumed_points, month.credited_points]));
  const bar = (kind: 'consumed' | 'credited', name: string, points: number) =>
    points > 0 ? (
      <Tooltip content={`${name} ${formatNumber(points)}`} delay={0}>
        <i
          role="img"
          aria-label={`${name} ${formatNumber(points)}`}
          data-kind={kind}
          style={{ height: (points / most) * CHART_HEIGHT }}
        />
      </Tooltip>
    ) : null;
  return (
    <div className={styles.trend}>
      <ol>
        {months.map(({ month, consumed_points, credited_points }) => (
          <li key={month}>
            <span style={{ height: CHART_HEIGHT }}>
              {bar('consumed', '消耗', consumed_points)}
              {bar('credited', '入账', credited_points)}
            </span>
            {formatAnalyticsMonthLabel(month)}
          </li>
        ))}
      </ol>
      <p aria-hidden>
        <i data-kind="consumed" />
        消耗
        <i data-kind="credited" />
        入账
      </p>
    </div>
  );
}
