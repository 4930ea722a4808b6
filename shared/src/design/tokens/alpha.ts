/** Sets the alpha of a #RRGGBB or rgb()/rgba() colour; returns other values unchanged. */
export function withAlpha(color: string, alpha: number): string {
  const hex = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color);
  const parts = hex
    ? hex.slice(1).map((pair) => Number.parseInt(pair, 16))
    : /rgba?\(([^)]*)\)/
        .exec(color)?.[1]
        ?.split(',')
        .slice(0, 3)
        .map((item) => Number(item.trim()));
  return parts ? `rgba(${[...parts, alpha].join(', ')})` : color;
}
