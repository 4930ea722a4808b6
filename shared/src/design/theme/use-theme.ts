/*
 * Binds the token tables to the theme held in the React context. Both hooks read `ThemeContext`
 * and hand its state to `valueOf`, which builds the colours once and shares them between the
 * `Colors` field and the tones. Without a provider one hook throws, while the other falls back to
 * the light colours.
 */
import { useContext } from 'react';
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
  type ToneKind,
} from '@/design/tokens';
import { onceFor } from '@/platform/once-for';
import { ThemeContext, type ThemeState } from './theme-context';

const TOKENS = { Space, Radius, Font, Line, Weight, Icon, Layer, Layout, Breakpoint, Motion, Type };
type DesignTokens = typeof TOKENS;

export type ThemeContextValue = DesignTokens &
  ThemeState & {
    density: 'comfortable';
    toggleTheme: () => void;
    getColor: (key: string) => string;
    getDesignedColor: (key: string) => string;
    Colors: ThemeColors;
    elevation: (level: ElevationLevel) => { boxShadow: string };
    tone: (kind: ToneKind) => { fg: string; bg: string };
  };

/**
 * `Object.hasOwn` keeps inherited names out: for the key "constructor" a plain index would return
 * a function of `Object.prototype`. Unknown keys give an empty string, so callers get a string in
 * either case.
 */
const lookup = (table: Record<string, string>) => (key: string) =>
  Object.hasOwn(table, key) ? (table[key] ?? '') : '';

/**
 * The order of the spreads matters: a field of the state would replace a token table of the same
 * name, and the entries written after it replace both.
 */
const valueOf = onceFor((state: ThemeState): ThemeContextValue => {
  const Colors = makeThemeColors(state.theme);
  return {
    ...TOKENS,
    ...state,
    density: 'comfortable',
    toggleTheme: () => {},
    getColor: lookup(colorToken[state.theme] ?? colorToken.light),
    getDesignedColor: lookup(designedColor[state.theme] ?? designedColor.light),
    Colors,
    elevation: (level) => makeElevation(level, ShadowInk),
    tone: (kind) => makeTone(Colors, kind),
  };
});

/** The tables of the current theme, for what CSS variables cannot reach: mails, diagrams, pictures. */
export function useThemeContext(): ThemeContextValue {
  const state = useContext(ThemeContext);
  if (!state) throw new Error('useThemeContext must be used within a ThemeProvider');
  return valueOf(state);
}

export function useThemeColorsSafe(): ThemeColors {
  const state = useContext(ThemeContext);
  return state ? valueOf(state).Colors : LIGHT_COLORS;
}
