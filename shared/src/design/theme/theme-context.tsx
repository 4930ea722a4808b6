import { createContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import type { ThemeName } from '@/design/tokens';

export interface ThemeState {
  theme: ThemeName;
  setTheme: (name: ThemeName) => void;
}

/** Only the name of the theme: styles use the CSS variables. `use-theme.ts` has the tables for scripts. */
export const ThemeContext = createContext<ThemeState | null>(null);

export function ThemeProvider({
  defaultTheme = 'light',
  children,
}: {
  defaultTheme?: ThemeName;
  children?: ReactNode;
}) {
  const [theme, setTheme] = useState(defaultTheme);
  const value = useMemo<ThemeState>(() => ({ theme, setTheme }), [theme]);
  useEffect(() => {
    document.documentElement.dataset['theme'] = theme;
  }, [theme]);
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}
