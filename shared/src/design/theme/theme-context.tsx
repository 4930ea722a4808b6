import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import {
  Breakpoint,
  colorToken,
  designedColor,
  Font,
  Icon,
  Layer,
  Layout,
  LIGHT_COLORS,
  Line,
  makeElevation,
  makeThemeColors,
  makeTone,
  Motion,
  Radius,
  ShadowInk,
  Space,
  Type,
  Weight,
  type ElevationLevel,
  type ThemeColors,
  type ThemeName,
  type ToneKind,
} from '@/design/tokens';

const TOKENS = { Space, Radius, Font, Line, Weight, Icon, Layer, Layout, Breakpoint, Motion, Type };
type DesignTokens = typeof TOKENS;

export type ThemeContextValue = DesignTokens & {
  theme: ThemeName;
  density: 'comfortable';
  setTheme: (name: ThemeName) => void;
  toggleTheme: () => void;
  getColor: (key: string) => string;
  getDesignedColor: (key: string) => string;
  Colors: ThemeColors;
  elevation: (level: ElevationLevel) => { boxShadow: string };
  tone: (kind: ToneKind) => { fg: string; bg: string };
};

export const ThemeContext = createContext<ThemeContextValue | null>(null);

export function ThemeProvider({
  defaultTheme = 'light',
  children,
}: {
  defaultTheme?: ThemeName;
  children?: ReactNode;
}) {
  const [theme, setTheme] = useState(defaultTheme);
  const value = useMemo<ThemeContextValue>(() => {
    const Colors = makeThemeColors(theme);
    const lookup = (table: Record<string, string>) => (key: string) =>
      Object.hasOwn(table, key) ? (table[key] ?? '') : '';
    return {
      ...TOKENS,
      theme,
      density: 'comfortable',
      setTheme,
      toggleTheme: () => {},
      getColor: lookup(colorToken[theme] ?? colorToken.light),
      getDesignedColor: lookup(designedColor[theme] ?? designedColor.light),
      Colors,
      elevation: (level) => makeElevation(level, ShadowInk),
      tone: (kind) => makeTone(Colors, kind),
    };
  }, [theme]);

  useEffect(() => {
    const root = document.documentElement;
    root.dataset['theme'] = theme;
    root.style.setProperty('--sw-focus-ring', value.Colors.FOCUS_RING);
    root.style.setProperty('--sw-focus-halo', value.Colors.FOCUS_HALO);
  }, [theme, value]);

  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}

export function useThemeContext(): ThemeContextValue {
  const value = useContext(ThemeContext);
  if (!value) throw new Error('useThemeContext must be used within a ThemeProvider');
  return value;
}

export const useThemeColorsSafe = (): ThemeColors => useContext(ThemeContext)?.Colors ?? LIGHT_COLORS;
