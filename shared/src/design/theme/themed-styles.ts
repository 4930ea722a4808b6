import { createContext, useContext, type CSSProperties } from 'react';
import { defaultTheme, type ThemeRecord } from './theme-record';

/**
 * Theme records: objects with colours and sizes. Only `Card` uses them, and only the light one exists. For everything
 * else use the CSS variables of `tokens/`, which follow the theme.
 */
interface ThemeRecordContext {
  theme: ThemeRecord;
  mode: 'light' | 'dark' | 'system';
  setMode: (mode: ThemeRecordContext['mode']) => void;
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

const RecordContext = createContext<ThemeRecordContext | null>(null);

/** Throws, as no component provides a theme record. Use `useSafeTheme` instead. */
export function useTheme(): ThemeRecordContext {
  const value = useContext(RecordContext);
  if (!value) throw new Error('useTheme must be used within a ThemeProvider');
  return value;
}

const FALLBACK: ThemeRecordContext = {
  theme: defaultTheme,
  mode: 'light',
  setMode: () => {},
  toggleMode: () => {},
  isDark: false,
  isLight: true,
  isSystem: false,
};

/** Returns the light theme record. */
export const useSafeTheme = (): ThemeRecordContext => useContext(RecordContext) ?? FALLBACK;
