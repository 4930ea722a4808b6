export { ThemeContext, ThemeProvider } from './theme-context';
export { useThemeColorsSafe, useThemeContext, type ThemeContextValue } from './use-theme';
export {
  getBreakpoint,
  getScreenInfo,
  useResponsive,
  useIsPhone,
  useScreenFlag,
  type BreakpointName,
  type ScreenInfo,
} from './screen-info';
export { showGlobalErrorNotice, showGlobalToast, useToast, type ErrorNoticeOptions } from './notices';
export { cardSurface, clearCardShadow } from './card-surface';
export { darkTheme, defaultTheme, lightTheme, type ThemeRecord } from './theme-record';
export { createCardStyles, createThemedStyles, useSafeTheme, useTheme } from './themed-styles';
export { ThemeManager } from './theme-manager';
