/** Rounds up to 1, 2, 5 or 10 times a power of ten. */
function niceCeil(value: number): number {
  if (!Number.isFinite(value) || value <= 0) return 1;
  const power = 10 ** Math.floor(Math.log10(value));
  return power * ([1, 2, 5].find((factor) => value / power <= factor) ?? 10);
}
export const chartMax = (...series: readonly (readonly number[])[]): number =>
  niceCeil(Math.max(0, ...series.flat()));
/** The top of the rate axis: 10%, 25%, 50% or 100%. */
export const niceRateCap = (...series: readonly (readonly number[])[]): number => {
  const maxValue = Math.max(0, ...series.flat());
  return [0.1, 0.25, 0.5].find((cap) => maxValue <= cap) ?? 1;
};

export function evenXPositions(count: number, width: number, inset = 1): number[] {
  if (count <= 0) return [];
  if (count === 1) return [width / 2];
  const usableWidth = Math.max(0, width - 2 * inset);
  return Array.from({ length: count }, (_, index) => inset + (usableWidth * index) / (count - 1));
}
export const linePath = (points: readonly { x: number; y: number }[]): string =>
  points.map(({ x, y }, index) => `${index ? 'L' : 'M'} ${x} ${y}`).join(' ');

const labelStride = (count: number, maxLabels: number): number =>
  count <= maxLabels ? 1 : Math.ceil(count / maxLabels);
/** Indices of evenly spaced labels, always including the last. */
export function labelTickIndices(count: number, maxLabels = 7): number[] {
  const stride = labelStride(count, maxLabels);
  const ticks = Array.from({ length: Math.ceil(Math.max(0, count) / stride) }, (_, index) => index * stride);
  const last = count - 1;
  const lastTick = ticks.at(-1);
  if (lastTick === undefined || lastTick === last) return ticks;
  const isTooClose = last - lastTick < stride / 2;
  return [...(isTooClose ? ticks.slice(0, -1) : ticks), last];
}

export const clamp = (value: number, low: number, high: number): number =>
  !Number.isFinite(value) || high < low ? low : Math.min(high, Math.max(low, value));

/** Labels of the left axis, which counts mails; omits a fractional middle. */
export const countAxis = (max: number): (number | null)[] => [
  0,
  Number.isInteger(max / 2) ? max / 2 : null,
  max,
];
export const rateAxis = (cap: number): string[] =>
  [0, 0.5, 1].map((part) => `${Math.round(cap * part * 100)}%`);
