import { useRef, useState } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import type { OutreachDashboardTrend } from '../../model/dashboard';
import styles from './charts.module.css';
import { formatPercent } from './format';
import { OutreachDashboardChartTooltip } from './OutreachDashboardChartTooltip';
import { PointPicker } from './PointPicker';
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
// The area of the bars and lines. `charts.module.css` places the `PointPicker` over it.
const PLOT_TOP = 10;
const PLOT_BOTTOM = 166;
const PLOT_HEIGHT = PLOT_BOTTOM - PLOT_TOP;
const PLOT_LEFT = 28;
const RIGHT_MARGIN = 36;
/** Distance from the edges to the centre of the first and last bar. */
const BARS_INSET = 18;

const SENT_COLOR = 'var(--c-brand-1)';
const OPEN_COLOR = 'var(--c-brand-1)';
const REPLY_COLOR = 'var(--c-discount-orange)';
const LEGEND = [
  { label: '发送量（左轴）', color: `color-mix(in srgb, ${SENT_COLOR} 45%, transparent)` },
  { label: '打开率（右轴）', color: OPEN_COLOR },
  { label: '回复率（右轴）', color: REPLY_COLOR },
];

export const TrendLegend = () => (
  <p className={styles.legend}>
    {LEGEND.map(({ label, color }) => (
      <span key={label}>
        <i style={{ background: color }} />
        {label}
      </span>
    ))}
  </p>
);

/** The horizontal lines, labelled with numbers of mails at the left and rates at the right. */
function Grid({ plotWidth, maxSent, maxRate }: { plotWidth: number; maxSent: number; maxRate: number }) {
  const [countLabels, rateLabels] = [countAxis(maxSent), rateAxis(maxRate)];
  const plotRight = PLOT_LEFT + plotWidth;
  return [0, 0.5, 1].map((part, line) => {
    const y = PLOT_BOTTOM - part * PLOT_HEIGHT;
    return (
      <g key={part}>
        <line x1={PLOT_LEFT} x2={plotRight} y1={y} y2={y} stroke="var(--c-border-1)" />
        <text x={PLOT_LEFT - 6} y={y + 4} textAnchor="end">
          {countLabels[line]}
        </text>
        <text x={plotRight + 6} y={y + 4}>
          {rateLabels[line]}
        </text>
      </g>
    );
  });
}

interface RateLineProps {
  color: string;
  dash?: string;
  points: readonly { x: number; y: number }[];
  activeIndex: number | null;
}
function RateLine({ color, dash, points, activeIndex }: RateLineProps) {
  const active = activeIndex === null ? undefined : points[activeIndex];
  return (
    <g>
      <path d={linePath(points)} fill="none" stroke={color} strokeWidth={2} strokeDasharray={dash} />
      {active ? <circle cx={active.x} cy={active.y} r={3.5} fill={color} /> : null}
    </g>
  );
}

const LABEL_Y = 186;
const DIGIT_WIDTH = 6.5;
/** The labels of the x axis. The first and last are aligned inwards, so labels that would overlap them are dropped. */
function XLabels({ labels, xs }: { labels: readonly string[]; xs: readonly number[] }) {
  const last = labels.length - 1;
  const labelWidth = DIGIT_WIDTH * (labels[last]?.length ?? 0);
  // The whole first or last label, and half of a centred one.
  const minDistance = 1.5 * labelWidth;
  const isFar = (index: number, end: number) => Math.abs((xs[index] ?? 0) - (xs[end] ?? 0)) > minDistance;
  const isShown = (index: number) => index === 0 || index === last || (isFar(index, 0) && isFar(index, last));
  const anchorOf = (index: number) => {
    if (last > 0 && index === 0) return 'start';
    return last > 0 && index === last ? 'end' : 'middle';
  };
  return labelTickIndices(labels.length)
    .filter(isShown)
    .map((index) => (
      <text key={index} x={xs[index]} y={LABEL_Y} textAnchor={anchorOf(index)}>
        {labels[index]}
      </text>
    ));
}

const MIN_Y_FOR_TOOLTIP_ABOVE = 78;

/** Bars for the sent mails, lines for their open and reply rates. */
export function TrendChart({ trend }: { trend: OutreachDashboardTrend }) {
  const { labels, sent, open_rate, reply_rate } = trend;
  const box = useRef<HTMLDivElement>(null);
  /** An estimate until the chart is measured. */
  const [width, setWidth] = useState(520);
  useOnLayout(box, ({ nativeEvent: { layout } }) => setWidth(Math.round(layout.width)));
  const [activeIndex, setActiveIndex] = useState<number | null>(null);

  const plotWidth = Math.max(120, width - PLOT_LEFT - RIGHT_MARGIN);
  const xs = evenXPositions(labels.length, plotWidth, BARS_INSET).map((x) => x + PLOT_LEFT);
  const barWidth = Math.min(22, Math.max(2, plotWidth / labels.length / 2.2));
  const maxSent = chartMax(sent);
  const maxRate = niceRateCap(open_rate, reply_rate);
  const rateY = (rate = 0) => PLOT_BOTTOM - Math.min(1, rate / maxRate) * PLOT_HEIGHT;
  const toPoints = (rates: readonly number[]) => xs.map((x, index) => ({ x, y: rateY(rates[index]) }));

  const buildTooltipRows = (index: number) => [
    { label: '发送量', value: `${sent[index] ?? 0} 封`, color: SENT_COLOR },
    { label: '打开率', value: formatPercent(open_rate[index]), color: OPEN_COLOR },
    { label: '回复率', value: formatPercent(reply_rate[index]), color: REPLY_COLOR },
  ];
  const getValueText = (index: number) =>
    [labels[index], ...buildTooltipRows(index).map(({ label, value }) => `${label} ${value}`)].join('，');
  const highestPointY =
    activeIndex === null ? 0 : Math.min(rateY(open_rate[activeIndex]), rateY(reply_rate[activeIndex]));
  return (
    <div ref={box} className={styles.chart} style={{ height: HEIGHT }}>
      <svg width={width} height={HEIGHT} aria-hidden>
        <Grid plotWidth={plotWidth} maxSent={maxSent} maxRate={maxRate} />
        {xs.map((x, index) => {
          const height = ((sent[index] ?? 0) / maxSent) * PLOT_HEIGHT;
          return (
            <rect
              key={labels[index]}
              x={x - barWidth / 2}
              y={PLOT_BOTTOM - height}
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
            y1={PLOT_TOP}
            y2={PLOT_BOTTOM}
            stroke="var(--c-border-2)"
          />
        )}
        <RateLine color={OPEN_COLOR} points={toPoints(open_rate)} activeIndex={activeIndex} />
        <RateLine color={REPLY_COLOR} dash="4 3" points={toPoints(reply_rate)} activeIndex={activeIndex} />
        <XLabels labels={labels} xs={xs} />
      </svg>
      <PointPicker
        label="触达趋势，用左右键逐个查看"
        count={labels.length}
        chosen={activeIndex}
        onChoose={setActiveIndex}
        getValueText={getValueText}
        className={styles.pointPicker}
      />
      {activeIndex === null ? null : (
        <OutreachDashboardChartTooltip
          title={labels[activeIndex] ?? ''}
          rows={buildTooltipRows(activeIndex)}
          anchorX={xs[activeIndex] ?? PLOT_LEFT}
          anchorY={highestPointY}
          containerWidth={width}
          containerHeight={HEIGHT}
          placement={highestPointY > MIN_Y_FOR_TOOLTIP_ABOVE ? 'above' : 'below'}
        />
      )}
    </div>
  );
}
