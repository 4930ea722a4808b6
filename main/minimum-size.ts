import { screen, type BrowserWindow } from 'electron';

const WIDTH = 800;
const HEIGHT = 600;

/**
 * The minimum window size, limited to the smallest display. With display scaling a display can be smaller
 * than that, and the bottom of the window with the text box would be out of reach.
 */
export function minimumSize(): { minWidth: number; minHeight: number } {
  const areas = screen.getAllDisplays().map(({ workArea }) => workArea);
  return {
    minWidth: Math.min(WIDTH, ...areas.map(({ width }) => width)),
    minHeight: Math.min(HEIGHT, ...areas.map(({ height }) => height)),
  };
}

const DISPLAY_EVENTS = ['display-added', 'display-removed', 'display-metrics-changed'] as const;
/** Updates the minimum size when displays or their scaling change. */
export function followDisplays(window: BrowserWindow): void {
  const fit = () => {
    const { minWidth, minHeight } = minimumSize();
    window.setMinimumSize(minWidth, minHeight);
  };
  // The types have a separate overload for each event name.
  const screens: NodeJS.EventEmitter = screen;
  for (const change of DISPLAY_EVENTS) screens.on(change, fit);
  window.once('closed', () => {
    for (const change of DISPLAY_EVENTS) screens.off(change, fit);
  });
}
