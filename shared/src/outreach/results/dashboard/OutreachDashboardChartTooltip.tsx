import styles from './charts.module.css';
import { placeTooltip, TOOLTIP_WIDTH } from './place-tooltip';

interface OutreachDashboardChartTooltipProps {
  title: string;
  rows: readonly { label: string; value: string; color: string }[];
  /** The point and the size of the chart. */
  anchor: Omit<Parameters<typeof placeTooltip>[0], 'rows'>;
}

/** The tooltip for a point of a chart; ignores pointer events. */
export const OutreachDashboardChartTooltip = ({
  title,
  rows,
  anchor,
}: OutreachDashboardChartTooltipProps) => (
  <div
    className={styles.tooltip}
    style={{ ...placeTooltip({ ...anchor, rows: rows.length }), width: TOOLTIP_WIDTH }}
    aria-hidden
  >
    <b>{title}</b>
    {rows.map(({ label, value, color }) => (
      <span key={label}>
        <i style={{ background: color }} />
        <span>{label}</span>
        <b>{value}</b>
      </span>
    ))}
  </div>
);
