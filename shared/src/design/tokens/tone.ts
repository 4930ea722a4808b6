/*
 * Picks the text and background colour for a status from the colours of one theme. The coloured
 * kinds get a faint, translucent background through `withAlpha`.
 */
import { withAlpha } from './alpha';
import type { ThemeColors } from './colors';

export type ToneKind = 'brand' | 'success' | 'warning' | 'danger' | 'info' | 'neutral';

/** Text and background colour of a status; unknown kinds are neutral. */
export function makeTone(colors: ThemeColors, kind: ToneKind | (string & {})): { fg: string; bg: string } {
  switch (kind) {
    case 'brand':
    case 'success':
      return { fg: colors.BRAND_1, bg: withAlpha(colors.BRAND_1, 0.1) };
    case 'warning':
      return { fg: colors.YELLOW, bg: withAlpha(colors.YELLOW, 0.1) };
    case 'danger':
      return { fg: colors.RED_DARK, bg: withAlpha(colors.RED, 0.08) };
    case 'info':
      return { fg: colors.BASIC_BLUE, bg: withAlpha(colors.BASIC_BLUE, 0.1) };
    // Takes "neutral" as well as strings outside `ToneKind`; here the background is used as it is,
    // without added transparency.
    default:
      return { fg: colors.TEXT_2, bg: colors.BG_3 };
  }
}
