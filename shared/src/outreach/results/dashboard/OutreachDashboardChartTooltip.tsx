import styles from './charts.module.css';
import { placeTooltip, TOOLTIP_WIDTH } from './place-tooltip';

interface OutreachDashboardChartTooltipProps {
  title?: string;
  rows: readonly { label: string; value: string; color?: string }[];
  anchorX: number;
  anchorY: number;
  containerWidth: number;
  containerHeight: number;
  placement?: 'above' | 'below' | 'center';
}

/** The tooltip for a point of a chart; ignores pointer events. */
export function OutreachDashboardChartTooltip(props: OutreachDashboardChartTooltipProps) {
  const { title, rows, anchorX: x, anchorY: y, placement = 'center' } = props;
  const position = placeTooltip({
    x,
    y,
    placement,
    rows: rows.length,
    hasTitle: Boolean(title),
    width: props.containerWidth,
    height: props.containerHeight,
  });
  return (
    <div className={styles.tooltip} style={{ ...position, width: TOOLTIP_WIDTH }} aria-hidden>
      {title ? <b>{title}</b> : null}
      {rows.map(({ label, value, color }) => (
        <span key={label}>
          {color ? <i style={{ background: color }} /> : null}
          <span>{label}</span>
          <b>{value}</b>
        </span>
      ))}
    </div>
  );
}
