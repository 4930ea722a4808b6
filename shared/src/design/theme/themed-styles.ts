import { createContext, useContext, type CSSProperties } from 'react';
import { defaultTheme, type ThemeRecord } from './theme-record';

interface LegacyTheme {
  theme: ThemeRecord;
  mode: 'light' | 'dark' | 'system';
  setMode: (mode: LegacyTheme['mode']) => void;
  toggleMode: () => void;
  isDark: boolean;
  isLight: boolean;
  isSystem: boolean;
}

/** Creates a function that builds styles from a theme record. */
export const createThemedStyles =
  <Styles extends Record<string, CSSProperties>>(factory: (theme: ThemeRecord) => Styles) =>
  (theme: ThemeRecord): Styles =>
    factory(theme);

export const createCardStyles = createThemedStyles(({ colors, borderRadius, spacing }) => ({
  card: {
    display: 'flex',
    flexDirection: 'column',
    gap: spacing.lg,
    padding: spacing.lg,
    border: `1px solid ${colors.border}`,
    borderRadius: borderRadius.xl,
    background: colors.card,
    boxShadow: '0 1px 3px rgba(45, 54, 68, 0.1)',
    color: colors.cardForeground,
  },
}));

const LegacyThemeContext = createContext<LegacyTheme | null>(null);

export function useTheme(): LegacyTheme {
  const value = useContext(LegacyThemeContext);
  if (!value) throw new Error('useTheme must be used within a ThemeProvider');
  return value;
}

const FALLBACK: LegacyTheme = {
  theme: defaultTheme,
  mode: 'light',
  setMode: () => {},
  toggleMode: () => {},
  isDark: false,
  isLight: true,
  isSystem: false,
};

/** The theme record; currently always the light one, as no component provides another. */
export const useSafeTheme = (): LegacyTheme => useContext(LegacyThemeContext) ?? FALLBACK;
