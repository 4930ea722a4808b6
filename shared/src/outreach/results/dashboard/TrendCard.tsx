import { useRef, useState } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { SegmentedControl } from '@/design/controls/segments';
import type { OutreachDashboardTrend } from '../../model/dashboard';
import styles from './charts.module.css';
import { formatPercent } from './format';
import { OutreachDashboardChartTooltip } from './OutreachDashboardChartTooltip';
import { PointPicker } from './PointPicker';
import { TREND_GRAIN_OPTIONS } from './query';
import {
  chartMax,
  countAxis,
  evenXPositions,
  labelTickIndices,
  linePath,
  niceRateCap,
  rateAxis,
} from './scale';

const HEIGHT = 190;
const TOP_Y = 10;
const BASELINE_Y = 166;
const LABEL_Y = 186;
const MAX_Y_FOR_TOOLTIP_BELOW = 78;
const PLOT_HEIGHT = BASELINE_Y - TOP_Y;
const LEFT_MARGIN = 28;
const HORIZONTAL_MARGIN = 64;
const INSET = 18;
const SENT_COLOR = 'var(--c-brand-1)';
const OPEN_COLOR = 'var(--c-brand-1)';
const REPLY_COLOR = 'var(--c-discount-orange)';
const LEGEND = [
  { label: '发送量（左轴）', color: `color-mix(in srgb, ${SENT_COLOR} 45%, transparent)` },
  { label: '打开率（右轴）', color: OPEN_COLOR },
  { label: '回复率（右轴）', color: REPLY_COLOR },
];

const resolveTextAnchor = (index: number, count: number) => {
  if (count > 1 && index === 0) return 'start';
  return count > 1 && index === count - 1 ? 'end' : 'middle';
};

const DIGIT_WIDTH = 6.5;
/**
 * Selects the labels of the x axis. The first and last are aligned inwards, so labels that would overlap them are
 * dropped.
 */
function selectTicks(labels: readonly string[], xs: readonly number[]): number[] {
  const last = labels.length - 1;
  const minDistance = 1.5 * DIGIT_WIDTH * (labels[last]?.length ?? 0);
  const isFar = (tick: number, end: number) => Math.abs((xs[tick] ?? 0) - (xs[end] ?? 0)) > minDistance;
  return labelTickIndices(labels.length).filter(
    (tick) => tick === 0 || tick === last || (isFar(tick, 0) && isFar(tick, last)),
  );
}

function Chart({ trend }: { trend: OutreachDashboardTrend }) {
  const { labels, sent, open_rate, reply_rate } = trend;
  const box = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(520);
  useOnLayout(box, ({ nativeEvent: { layout } }) => setWidth(Math.round(layout.width)));
  const [activeIndex, setActiveIndex] = useState<number | null>(null);

  const plotWidth = Math.max(120, width - HORIZONTAL_MARGIN);
  const [maxSent, maxRate] = [chartMax(sent), niceRateCap(open_rate, reply_rate)];
  const xs = evenXPositions(labels.length, plotWidth, INSET).map((x) => x + LEFT_MARGIN);
  const barWidth = Math.min(22, Math.max(2, plotWidth / labels.length / 2.2));
  const rateY = (rate = 0) => BASELINE_Y - Math.min(1, rate / maxRate) * PLOT_HEIGHT;
  const toPoints = (rates: readonly number[]) => xs.map((x, index) => ({ x, y: rateY(rates[index]) }));
  const lines = [
    { color: OPEN_COLOR, dash: undefined, points: toPoints(open_rate) },
    { color: REPLY_COLOR, dash: '4 3', points: toPoints(reply_rate) },
  ];
  const [countLabels, rateLabels] = [countAxis(maxSent), rateAxis(maxRate)];
  const buildTooltipRows = (index: number) => [
    { label: '发送量', value: `${sent[index] ?? 0} 封`, color: SENT_COLOR },
    { label: '打开率', value: formatPercent(open_rate[index]), color: OPEN_COLOR },
    { label: '回复率', value: formatPercent(reply_rate[index]), color: REPLY_COLOR },
  ];
  const highestPointY =
    activeIndex === null ? 0 : Math.min(rateY(open_rate[activeIndex]), rateY(reply_rate[activeIndex]));
  return (
    <div ref={box} className={styles.chart} style={{ height: HEIGHT }}>
      <svg width={width} height={HEIGHT} aria-hidden>
        {[0, 0.5, 1].map((part, line) => {
          const y = BASELINE_Y - part * PLOT_HEIGHT;
          return (
            <g key={part}>
              <line x1={LEFT_MARGIN} x2={LEFT_MARGIN + plotWidth} y1={y} y2={y} stroke="var(--c-border-1)" />
              <text x={LEFT_MARGIN - 6} y={y + 4} textAnchor="end">
                {countLabels[line]}
              </text>
              <text x={LEFT_MARGIN + plotWidth + 6} y={y + 4}>
                {rateLabels[line]}
              </text>
            </g>
          );
        })}
        {xs.map((x, index) => {
          const height = ((sent[index] ?? 0) / maxSent) * PLOT_HEIGHT;
          return (
            <rect
              key={labels[index]}
              x={x - barWidth / 2}
              y={BASELINE_Y - height}
              width={barWidth}
              height={height}
              rx={3}
              fill={SENT_COLOR}
              opacity={index === activeIndex ? 0.72 : 0.4}
            />
          );
        })}
        {activeIndex === null ? null : (
          <line
            x1={xs[activeIndex]}
            x2={xs[activeIndex]}
            y1={TOP_Y}
            y2={BASELINE_Y}
            stroke="var(--c-border-2)"
          />
        )}
        {lines.map(({ color, dash, points }) => (
          <g key={color}>
            <path d={linePath(points)} fill="none" stroke={color} strokeWidth={2} strokeDasharray={dash} />
            {activeIndex === null ? null : (
              <circle cx={points[activeIndex]?.x} cy={points[activeIndex]?.y} r={3.5} fill={color} />
            )}
          </g>
        ))}
        {selectTicks(labels, xs).map((tick) => (
          <text key={tick} x={xs[tick]} y={LABEL_Y} textAnchor={resolveTextAnchor(tick, labels.length)}>
            {labels[tick]}
          </text>
        ))}
      </svg>
      <PointPicker
        label="触达趋势，用左右键逐个查看"
        count={labels.length}
        chosen={activeIndex}
        onChoose={setActiveIndex}
        getValueText={(index) =>
          [labels[index], ...buildTooltipRows(index).map(({ label, value }) => `${label} ${value}`)].join(
            '，',
          )
        }
        className={styles.pointPicker}
      />
      {activeIndex === null ? null : (
        <OutreachDashboardChartTooltip
          title={labels[activeIndex] ?? ''}
          rows={buildTooltipRows(activeIndex)}
          anchorX={xs[activeIndex] ?? LEFT_MARGIN}
          anchorY={highestPointY}
          containerWidth={width}
          containerHeight={HEIGHT}
          placement={highestPointY > MAX_Y_FOR_TOOLTIP_BELOW ? 'above' : 'below'}
        />
      )}
    </div>
  );
}

interface TrendCardProps {
  trend: OutreachDashboardTrend;
  periodLabel: string;
  grain: string;
  onGrainChange: (grain: 'day' | 'month') => void;
}

/** A chart of sent mails with their open and reply rates. */
export function TrendCard({ trend, periodLabel, grain, onGrainChange }: TrendCardProps) {
  const { labels, sent, open_rate, reply_rate } = trend;
  const isEmpty = !labels.length || ![...sent, ...open_rate, ...reply_rate].some((value) => value > 0);
  return (
    <section className={styles.card} aria-label="触达趋势">
      <header>
        <h3>触达趋势</h3>
        <SegmentedControl
          label="触达趋势的粒度"
          size="small"
          segments={TREND_GRAIN_OPTIONS.map((option) => ({
            ...option,
            accessibilityLabel: `${option.label}查看触达趋势`,
          }))}
          value={grain === 'month' ? 'month' : 'day'}
          onChange={onGrainChange}
        />
        <span>· {periodLabel}</span>
      </header>
      <p className={styles.legend}>
        {LEGEND.map(({ label, color }) => (
          <span key={label}>
            <i style={{ background: color }} />
            {label}
          </span>
        ))}
      </p>
      {isEmpty ? (
        <p className={styles.empty}>本周期暂无发送或转化趋势数据</p>
      ) : (
        // The key resets the selected point for a new trend.
        <Chart key={labels.join()} trend={trend} />
      )}
    </section>
  );
}
