import { darkTheme, lightTheme, type ThemeRecord } from './theme-record';

type Mode = 'light' | 'dark' | 'system';
type Listener = (theme: ThemeRecord) => void;

/** Holds a theme record in memory. Nothing is drawn with it: the page's colours come from `ThemeProvider`. */
export class ThemeManager {
  private readonly listeners = new Set<Listener>();
  private current = this.loadTheme();

  getTheme(): ThemeRecord {
    return this.current;
  }
  setThemeMode(mode: Mode): void {
    this.current = this.createThemeFromMode(mode);
    this.saveTheme(mode);
    this.notifyListeners();
  }
  toggleTheme(): void {
    this.setThemeMode(this.current.mode === 'light' ? 'dark' : 'light');
  }
  subscribe(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }
  createThemeFromMode(mode: Mode): ThemeRecord {
    return mode === 'dark' ? darkTheme : lightTheme;
  }
  loadTheme(): ThemeRecord {
    return lightTheme;
  }
  saveTheme(mode: Mode): void {
    console.info('Theme saved:', mode);
  }
  notifyListeners(): void {
    for (const listener of this.listeners) listener(this.current);
  }
}
