const FACTORS: Readonly<Record<string, number>> = { smaller: 5 / 6, larger: 6 / 5 };
const SIZE = /^([\d.]+)(px|pt|em|rem|%)$/i;

function factorOf(size: string): number | undefined {
  const [, number, unit] = SIZE.exec(size) ?? [];
  if (unit === 'em') return Number(number);
  return unit === '%' ? Number(number) / 100 : FACTORS[size];
}

/** Resolves the font size of a nested element, as relative sizes would be lost when the styles are merged. */
export function nestedSize(outer: string | undefined, inner: string | undefined): string | undefined {
  const factor = inner ? factorOf(inner.toLowerCase()) : undefined;
  if (!outer || factor === undefined) return inner;
  const outerFactor = factorOf(outer.toLowerCase());
  const [, number, unit] = outerFactor === undefined ? (SIZE.exec(outer) ?? []) : ['', outerFactor, 'em'];
  return unit ? `${Number((Number(number) * factor).toFixed(2))}${unit}` : inner;
}
