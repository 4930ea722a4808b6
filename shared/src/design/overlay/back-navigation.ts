import { useEffect, useMemo } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { useLatest } from '@/platform/use-latest';
import { countOverlayEntries } from '@/routing/web-path';
import { closeTopmostOverlay, countOverlays, subscribeToOverlays } from './overlay-stack';

/**
 * Back navigation on phones (button, swipe or the browser's back button) closes the last opened view, like Escape,
 * instead of leaving the page. Each open view has an entry in the browser history, which stores the number of open
 * views. Views closed in another way leave their entry behind; going back skips it. It is not removed, because that is
 * asynchronous and the user may have navigated meanwhile.
 */
const views: { level: number; onBack: () => void }[] = [];
let lastLevel = 0;
const nextLevel = (): number => (lastLevel += 1);
const countOpen = (): number => views.length + countOverlays();

const historyIndex = (): number => window.navigation.currentEntry?.index ?? 0;

let isActive = false;
/** The number of open views and the index of the current history entry. */
let steps = 0;
let index = 0;

function readHistory(): void {
  steps = countOverlayEntries();
  index = historyIndex();
}

/** Adds history entries for newly opened views. */
function addSteps(): void {
  if (!isActive) return;
  readHistory();
  while (steps < countOpen()) {
    window.history.pushState({ ...window.history.state, steps: steps + 1 }, '');
    readHistory();
  }
}

function onPopState(): void {
  const previous = { steps, index };
  readHistory();
  if (index >= previous.index || steps >= previous.steps) return;
  if (countOpen() <= steps) return window.history.back();
  if (countOverlays()) closeTopmostOverlay();
  else views.at(-1)?.onBack();
  // The view may have stayed open, for example to ask for a confirmation.
  setTimeout(addSteps);
}

function start(): () => void {
  isActive = true;
  addSteps();
  const unsubscribe = subscribeToOverlays(addSteps);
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
    views.push(view);
    views.sort((one, other) => one.level - other.level);
    addSteps();
    return () => void views.splice(views.indexOf(view), 1);
  }, [level, latest]);
}
