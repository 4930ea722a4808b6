import { LIGHT_COLORS as C, Line, makeElevation, ShadowInk } from '@/design/tokens';
import type { ElevationLevel, ThemeName } from '@/design/tokens';

/** Colours by role, for cards and legal pages. Both modes are based on the light palette. */
const neutral = {
  0: C.BG_1,
  50: C.BG_2,
  100: C.BG_3,
  200: C.BORDER_1,
  400: C.TEXT_3,
  500: C.TEXT_3,
  700: C.TEXT_2,
  800: C.TEXT_1,
  900: C.TEXT_1,
  950: C.TEXT_1,
} as const;
const brand = C.BRAND_1;
const state = (mild: string, strong: string) => ({ 100: mild, 600: strong });

const shared = {
  primary: brand,
  primaryForeground: neutral[0],
  destructive: C.RED_DARK,
  destructiveForeground: neutral[0],
  ring: brand,
  semantic: { success: state(C.BRAND_10, brand), error: state(C.RED_THUMBS_DOWN, C.RED_DARK) },
  chart: {
    primary: brand,
    secondary: C.YELLOW,
    tertiary: C.PINK,
    quaternary: C.BASIC_BLUE,
    quinary: C.DISCOUNT_ORANGE,
  },
};

const light = {
  ...shared,
  background: neutral[0],
  foreground: neutral[950],
  card: neutral[0],
  cardForeground: neutral[950],
  popover: neutral[0],
  popoverForeground: neutral[950],
  secondary: neutral[100],
  secondaryForeground: neutral[950],
  muted: neutral[100],
  mutedForeground: neutral[500],
  accent: neutral[100],
  accentForeground: neutral[950],
  border: neutral[200],
  input: neutral[200],
  sidebar: {
    background: brand,
    foreground: neutral[0],
    primary: brand,
    primaryForeground: neutral[0],
    accent: brand,
    accentForeground: neutral[0],
    border: brand,
    ring: brand,
  },
};
const dark: typeof light = {
  ...shared,
  background: neutral[950],
  foreground: neutral[50],
  card: neutral[950],
  cardForeground: neutral[50],
  popover: neutral[900],
  popoverForeground: neutral[50],
  secondary: neutral[50],
  secondaryForeground: neutral[950],
  muted: neutral[800],
  mutedForeground: neutral[400],
  accent: neutral[800],
  accentForeground: neutral[50],
  border: neutral[700],
  input: neutral[700],
  sidebar: {
    background: neutral[900],
    foreground: neutral[50],
    primary: brand,
    primaryForeground: neutral[0],
    accent: neutral[800],
    accentForeground: neutral[50],
    border: neutral[700],
    ring: brand,
  },
};

const shadow = (level: ElevationLevel) => makeElevation(level, ShadowInk);
const scales = {
  spacing: { xs: 4, sm: 8, md: 16, lg: 24, xl: 32, '2xl': 48, '3xl': 64, '4xl': 64 },
  typography: {
    fontSize: {
      xs: 12,
      sm: 14,
      base: 16,
      lg: 18,
      xl: 20,
      '2xl': 24,
      '3xl': 30,
      '4xl': 36,
      '5xl': 40,
      '6xl': 48,
    },
    lineHeight: Line,
    fontWeight: {
      thin: '100',
      extralight: '200',
      light: '300',
      normal: '400',
      medium: '500',
      semibold: '600',
      bold: '700',
      extrabold: '800',
      black: '900',
    },
  },
  borderRadius: { none: 0, sm: 2, base: 4, md: 6, lg: 8, xl: 12, '2xl': 16, '3xl': 24, full: 999 },
  shadows: {
    none: shadow('none'),
    xs: shadow('xs'),
    sm: shadow('sm'),
    base: shadow('sm'),
    md: shadow('md'),
    lg: shadow('lg'),
    xl: shadow('lg'),
    '2xl': shadow('lg'),
  },
  zIndex: {
    hide: -1,
    auto: 'auto',
    base: 0,
    docked: 10,
    dropdown: 1200,
    sticky: 1100,
    banner: 1200,
    overlay: 2000,
    modal: 1000,
    popover: 1200,
    skipLink: 2000,
    toast: 10000,
    tooltip: 10100,
  },
};

export interface ThemeRecord extends Readonly<typeof scales> {
  mode: ThemeName;
  colors: typeof light;
}
export const lightTheme: ThemeRecord = { mode: 'light', colors: light, ...scales };
export const darkTheme: ThemeRecord = { mode: 'dark', colors: dark, ...scales };
export const defaultTheme = lightTheme;
