/*
 * Builds the size, text and motion tables of the design. Sizes go through `ms` while the module
 * loads, so the tables hold fixed numbers and do not follow a later change of the window size.
 * Ratios, weights, durations and some large widths stay outside the scaling. `Type` is derived
 * from the scaled `Font`, so it has to come after it.
 */
import { isNativeMobile } from '@/platform/platform';

/** Scales a size with the width of a phone; `factor` dampens the scaling. */
export function moderateScale(size: number, factor = 0.5): number {
  // Without a window the short side equals the reference width of 350, so the size comes out
  // unchanged.
  const shortSide = typeof window === 'undefined' ? 350 : Math.min(window.innerWidth, window.innerHeight);
  // With a short side of 420, size 16 would grow to 19.2; a factor of 0.5 takes half of the
  // difference and gives 17.6.
  return size + ((size * shortSide) / 350 - size) * factor;
}

/** Scales a size on native phone clients; other platforms use it unchanged. */
export const ms = (size: number): number => (isNativeMobile() ? moderateScale(size) : size);

/**
 * Scales the values but not the keys, so a numeric key names the unscaled size: `Space[16]` is
 * 17.6 on a native phone with a short side of 420.
 */
const scaled = <Table extends Record<string | number, number>>(table: Table): Record<keyof Table, number> =>
  Object.fromEntries(Object.entries(table).map(([key, size]) => [key, ms(size)])) as Record<
    keyof Table,
    number
  >;

/**
 * Makes a table whose keys equal its values: `identity(2, 4)` is `{ 2: 2, 4: 4 }`.
 */
const identity = <Key extends number>(...sizes: Key[]): Record<Key, number> =>
  Object.fromEntries(sizes.map((size) => [size, size])) as unknown as Record<Key, number>;

export const Space = scaled({
  ...identity(2, 4, 6, 8, 10, 12, 14, 16, 20, 24, 32, 40, 48, 64),
  gutter: 12,
  cardPad: 16,
  pagePad: 20,
});
/**
 * `full` is added after the scaling, so it is 999 on every platform.
 */
export const Radius = {
  ...scaled({ ...identity(2, 4, 6, 8, 12, 16, 20, 24), control: 8, card: 12, surface: 16 }),
  full: 999,
};
export const Font = scaled({
  tiny: 10,
  micro: 11,
  caption: 12,
  bodySm: 13,
  body: 14,
  bodyLg: 15,
  h4: 16,
  h3: 18,
  h2: 20,
  h1: 24,
  displaySm: 24,
  display: 28,
  ...identity(17, 22, 26, 30, 32, 36, 40, 48),
});
export const LineHeight = scaled(identity(16, 17, 18, 19, 20, 21, 22, 24, 26, 28, 30, 32, 34, 36, 38, 40));
export const Line = { tight: 1.25, snug: 1.4, normal: 1.5, relaxed: 1.6, loose: 1.75 } as const;
export const Weight = { regular: '400', medium: '500', semibold: '600', bold: '700' } as const;
export const Icon = scaled({ sm: 16, md: 20, lg: 24 });

export const Layout = {
  ...scaled({ topbar: 64, drawer: 360 }),
  contentMax: 1200,
  articleMax: 900,
  twoPane: 1040,
};

export const Duration = { instant: 0, fast: 150, normal: 300, slow: 500, slower: 700 } as const;
export const Easing = {
  standard: 'ease-out',
  enter: 'ease-out',
  exit: 'ease-in',
  emphasized: 'ease-in-out',
} as const;
export const Motion = {
  duration: Duration,
  easing: Easing,
  spring: {
    soft: { damping: 18, stiffness: 220, mass: 1 },
    snappy: { damping: 24, stiffness: 320, mass: 1 },
  },
} as const;

/**
 * Rounds to whole pixels: 13 at a ratio of 1.4 is 18.2 and becomes 18.
 */
export const lineHeight = (size: number, ratio: number = Line.normal): number => Math.round(size * ratio);
export const preset = (size: number, ratio: number, weight: string) => ({
  fontSize: size,
  lineHeight: lineHeight(size, ratio),
  fontWeight: weight,
});
/**
 * The sizes from `Font` are already scaled and the line heights follow from them by ratio; another
 * pass through `ms` would scale them twice.
 */
export const Type = {
  display: preset(Font.display, Line.tight, Weight.semibold),
  h1: preset(Font.h1, Line.snug, Weight.semibold),
  h2: preset(Font.h2, Line.snug, Weight.semibold),
  h3: preset(Font.h3, Line.snug, Weight.semibold),
  h4: preset(Font.h4, Line.snug, Weight.semibold),
  body: preset(Font.body, Line.normal, Weight.regular),
  bodyStrong: preset(Font.body, Line.normal, Weight.semibold),
  bodySm: preset(Font.bodySm, Line.snug, Weight.regular),
  label: preset(Font.caption, Line.normal, Weight.medium),
  caption: preset(Font.caption, Line.snug, Weight.regular),
};
