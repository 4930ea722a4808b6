import { screen, type BrowserWindow } from 'electron';

const WIDTH = 800;
const HEIGHT = 600;

/**
 * Where everything is shown larger, screens offer less than that: the lower edge of the window, with the text box, would lie
 * below them for good.
 */
export function smallestSize(): { minWidth: number; minHeight: number } {
  const areas = screen.getAllDisplays().map(({ workArea }) => workArea);
  return {
    minWidth: Math.min(WIDTH, ...areas.map(({ width }) => width)),
    minHeight: Math.min(HEIGHT, ...areas.map(({ height }) => height)),
  };
}

const CHANGES = ['display-added', 'display-removed', 'display-metrics-changed'] as const;
/** Follows what the user sets, and the screens that come and go. */
export function keepWithinScreens(window: BrowserWindow): void {
  const fit = () => {
    const { minWidth, minHeight } = smallestSize();
    window.setMinimumSize(minWidth, minHeight);
  };
  // Each name is a call of its own in the types.
  const screens: NodeJS.EventEmitter = screen;
  for (const change of CHANGES) screens.on(change, fit);
  window.once('closed', () => {
    for (const change of CHANGES) screens.off(change, fit);
  });
}
