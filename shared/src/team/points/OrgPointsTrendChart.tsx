/*
 * Draws two bars for each month, points used and points received, with plain elements whose
 * heights are computed here. All bars share one scale, so months and kinds can be compared
 * directly. The legend is hidden from screen readers, because each bar has its own label.
 */
import { Tooltip } from '@/design/controls/tooltip';
import { formatNumber } from '../member-quota';
import type { OrgPointsAnalytics } from './api';
import styles from './points.module.css';
import { formatAnalyticsMonthLabel } from './summary-texts';

const CHART_HEIGHT = 120;

interface TrendBarWithTooltipProps {
  kind: 'consumed' | 'credited';
  name: string;
  points: number;
  /** The number of points at full height. */
  max: number;
}
/**
 * Zero points give no bar. This also guards the division: a bar is drawn only for points above 0,
 * and `max` is then at least as large.
 */
const TrendBarWithTooltip = ({ kind, name, points, max }: TrendBarWithTooltipProps) =>
  points > 0 ? (
    <Tooltip content={`${name} ${formatNumber(points)}`} delay={0}>
      <i
        role="img"
        aria-label={`${name} ${formatNumber(points)}`}
        data-kind={kind}
        style={{ height: (points / max) * CHART_HEIGHT }}
      />
    </Tooltip>
  ) : null;

/** A bar chart of points used and received in each month. */
export function OrgPointsTrendChart({ months }: OrgPointsAnalytics['trend']) {
  // The leading 0 keeps the maximum of an empty list at 0 instead of `-Infinity`. With values of
  // 300 and 150, `max` is 300 and the bars are 120 and 60 high.
  const max = Math.max(0, ...months.flatMap((month) => [month.consumed_points, month.credited_points]));
  return (
    <div className={styles.trend}>
      <ol>
        {months.map(({ month, consumed_points, credited_points }) => (
          <li key={month}>
            <span style={{ height: CHART_HEIGHT }}>
              <TrendBarWithTooltip kind="consumed" name="消耗" points={consumed_points} max={max} />
              <TrendBarWithTooltip kind="credited" name="入账" points={credited_points} max={max} />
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
