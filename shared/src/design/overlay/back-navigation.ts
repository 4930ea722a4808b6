import { useEffect, useMemo } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { useLatest } from '@/platform/use-latest';
import { countOverlayEntries } from '@/routing/web-path';
import { closeTopmostOverlay, countOverlays, subscribeToOverlays } from './overlay-stack';

/**
 * Back navigation on phones (button, swipe or the browser's back button) closes the last opened view, like Escape,
 * instead of leaving the page. Each open view has an entry in the browser history; the entry's state stores as `steps`
 * how many views were open. Views closed in another way leave their entry behind; going back skips it. It is not
 * removed, because that is asynchronous and the user may have navigated meanwhile.
 *
 * A view is an overlay (dialog, menu, …) or a part of a screen that called `useBackHandler`. Overlays are always above.
 */
const screenViews: { level: number; onBack: () => void }[] = [];
let lastLevel = 0;
const nextLevel = (): number => (lastLevel += 1);
const countOpenViews = (): number => screenViews.length + countOverlays();

let isActive = false;
/** The history entry that the page was last at. */
let lastEntry = { steps: 0, index: 0 };

const readEntry = () => ({
  steps: countOverlayEntries(),
  index: window.navigation.currentEntry?.index ?? 0,
});

/** Adds history entries for newly opened views. */
function addEntries(): void {
  if (!isActive) return;
  for (let steps = countOverlayEntries(); steps < countOpenViews(); steps += 1)
    window.history.pushState({ ...window.history.state, steps: steps + 1 }, '');
  lastEntry = readEntry();
}

function onPopState(): void {
  const previous = lastEntry;
  lastEntry = readEntry();
  const { steps, index } = lastEntry;
  const leftViewEntry = index < previous.index && steps < previous.steps;
  if (!leftViewEntry) return;
  const wasViewClosedBefore = countOpenViews() <= steps;
  if (wasViewClosedBefore) return window.history.back();
  if (countOverlays()) closeTopmostOverlay();
  else screenViews.at(-1)?.onBack();
  // The view may have stayed open, for example to ask for a confirmation.
  setTimeout(addEntries);
}

function start(): () => void {
  isActive = true;
  addEntries();
  const unsubscribe = subscribeToOverlays(addEntries);
  window.addEventListener('popstate', onPopState);
  return () => {
    isActive = false;
    unsubscribe();
    window.removeEventListener('popstate', onPopState);
  };
}

let stop: (() => void) | undefined;

/**
 * Enables back navigation; used by the frame of phone layouts. It stays enabled on touch devices when the frame
 * unmounts, because a phone in landscape uses the desktop layout.
 */
export function useBackNavigation(): void {
  useEffect(() => {
    // Without the Navigation API, back and forward cannot be distinguished.
    if (!('navigation' in window)) return;
    stop ??= start();
    return () => {
      if (isTouchOnly()) return;
      stop?.();
      stop = undefined;
    };
  }, []);
}

/** Calls `onBack` on back navigation while `isOpen`, unless another view or overlay is above. */
export function useBackHandler(isOpen: boolean, onBack: () => void): void {
  const latest = useLatest(onBack);
  // The level is taken during render: of two views that open together, the inner one must be above, but its effects run
  // first.
  const level = useMemo(() => (isOpen ? nextLevel() : 0), [isOpen]);
  useEffect(() => {
    if (!level) return;
    const view = { level, onBack: () => latest.current() };
    screenViews.push(view);
    screenViews.sort((one, other) => one.level - other.level);
    addEntries();
    return () => void screenViews.splice(screenViews.indexOf(view), 1);
  }, [level, latest]);
}
