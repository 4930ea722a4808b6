import { designedColor, ShadowInk } from './colors';
import { boxShadow, Elevation, type ElevationLevel } from './elevation';
import { Layer } from './layers';
import { Duration, Easing, Font, Icon, Layout, Line, Radius, Space, Weight } from './scale';

const variables = (group: string, table: Record<string, string | number>, unit = 'px'): string =>
  Object.entries(table)
    .map(([key, value]) => `--${group}-${key}:${typeof value === 'number' ? `${value}${unit}` : value}`)
    .join(';');

const colors = (theme: 'light' | 'dark'): string =>
  variables(
    'c',
    Object.fromEntries(
      Object.entries(designedColor[theme]).map(([key, color]) => [key.replaceAll('_', '-'), color]),
    ),
  );

const shadows = Object.fromEntries(
  (Object.keys(Elevation) as ElevationLevel[]).map((level) => [level, boxShadow(level, ShadowInk)]),
);

/** The brand colour for text, with a contrast of 4.5:1 also on selected entries. Mixed from variables of the theme. */
const BRAND_TEXT = '--c-brand-text:color-mix(in srgb,var(--c-focus-ring) 64%,var(--c-text-1))';
const FOCUS = '--sw-focus-ring:var(--c-focus-ring);--sw-focus-halo:var(--c-focus-halo)';

/**
 * The token tables as CSS variables, such as `--c-text-1`, `--space-16`, `--radius-card`, `--font-body`, `--line-snug`,
 * `--weight-medium`, `--layer-modal`, `--shadow-card` and `--duration-fast`. The theme is switched by `data-theme` on
 * the root element. The build writes them into the page's styles (`tools/build/theme-styles.mjs`).
 */
export const themeCss = (): string =>
  `:root{${[
    variables('space', Space),
    variables('radius', Radius),
    variables('font', Font),
    variables('line', Line, ''),
    variables('weight', Weight),
    variables('icon', Icon),
    variables('layer', Layer, ''),
    variables('layout', Layout),
    variables('duration', Duration, 'ms'),
    variables('easing', Easing),
    variables('shadow', shadows),
    colors('light'),
    BRAND_TEXT,
    FOCUS,
  ].join(';')}}:root[data-theme=dark]{color-scheme:dark;${colors('dark')}}`;
