/** The knowledge base's colours by purpose. As CSS variables they follow the theme without a rerender. */
const PALETTE = {
  brand: 'var(--c-brand-1)',
  brandSoft: 'var(--c-brand-10)',
  brandSofter: 'var(--c-brand-10)',
  brandInk: 'var(--c-text-1)',
  brandStrong: 'var(--c-brand-text)',
  pageShell: 'var(--c-bg-15)',
  surface: 'var(--c-bg-1)',
  surface2: 'var(--c-bg-1)',
  bg: 'var(--c-bg-2)',
  bg2: 'var(--c-bg-3)',
  hover: 'var(--c-bg-hover)',
  text1: 'var(--c-text-1)',
  text2: 'var(--c-text-2)',
  text3: 'var(--c-text-3)',
  text4: 'var(--c-text-3)',
  placeholder: 'var(--c-text-placeholder)',
  border: 'var(--c-border-1)',
  borderSoft: 'var(--c-border-1)',
  success: 'var(--c-brand-text)',
  successBg: 'var(--c-brand-10)',
  warn: 'var(--c-discount-orange)',
  warnBg: 'var(--c-yellow-1)',
  danger: 'var(--c-red-dark)',
  dangerBg: 'var(--c-red-thumbs-down)',
  neutral: 'var(--c-text-2)',
  neutralBg: 'var(--c-bg-3)',
  shadowInk: '#0f1115',
  overlay: 'var(--c-bg-modal)',
  onBrand: '#fff',
  glass: 'var(--c-glass-1)',
} as const;
/**
 * Derived from the constant, so a key added to or removed from `PALETTE` changes this type with
 * it.
 */
type KbPalette = typeof PALETTE;
/**
 * Returns the same object on each call and uses no React state, so the palette can stand in a
 * dependency list without triggering anything.
 */
export const useKbPalette = (): KbPalette => PALETTE;

/**
 * A tone names a meaning; `kbToneVisual` turns it into a pair of colours.
 */
export type KbTone = 'success' | 'warning' | 'danger' | 'brand' | 'neutral';
/** Text and background colour of a tone. */
export function kbToneVisual(palette: KbPalette, tone: KbTone) {
  // With the present palette, 'success' and 'brand' resolve to the same two CSS variables and look
  // alike. They stay separate cases so that either can change alone.
  switch (tone) {
    case 'success':
      return { fg: palette.success, bg: palette.successBg };
    case 'warning':
      return { fg: palette.warn, bg: palette.warnBg };
    case 'danger':
      return { fg: palette.danger, bg: palette.dangerBg };
    case 'brand':
      return { fg: palette.brandStrong, bg: palette.brandSoft };
    // Takes 'neutral' and also a value outside the union at run time, so the caller gets a pair in
    // either case.
    default:
      return { fg: palette.neutral, bg: palette.neutralBg };
  }
}

/** Widths in pixels. */
export const kbLayout = {
  drawerWidth: 380,
  /** Smallest window width for two columns. */
  twoPane: 1100,
} as const;
