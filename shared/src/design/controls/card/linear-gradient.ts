export interface Point {
  x: number;
  y: number;
}

/**
 * The CSS gradient between two points of the unit square. Stop positions are used only when every colour has one.
 */
export function linearGradient(
  colors: readonly string[],
  start: Point = { x: 0.5, y: 0 },
  end: Point = { x: 0.5, y: 1 },
  locations?: readonly (number | undefined)[],
): string {
  const stops =
    locations?.length === colors.length
      ? colors.map((color, index) => `${color} ${((locations[index] ?? 0) * 100).toFixed(2)}%`)
      : colors;
  // Equal points give atan2(0, -0), half a turn: downwards, as without any points.
  const turn = (Math.atan2(end.x - start.x, -(end.y - start.y)) * 180) / Math.PI;
  return `linear-gradient(${(turn < 0 ? turn + 360 : turn).toFixed(2)}deg, ${stops.join(', ')})`;
}
