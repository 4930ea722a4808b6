import { useEffect, useMemo } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { useLatest } from '@/platform/use-latest';
import { stepsIntoPage } from '@/routing/web-path';
import { askTopmostToClose, countOverlays, subscribeToOverlays } from './escape';

/**
 * A phone's way back (its key, a swipe, the browser's button) closes what was opened last, as Escape does, instead of
 * leaving the page. For that each opened thing gets an entry in the browser's history, which counts them. What is
 * closed by other means leaves its entry behind, and the way back goes on through it by itself: taking an entry out
 * takes a moment, in which the user may already have gone elsewhere.
 */
const views: { level: number; leave: () => void }[] = [];
let highest = 0;
const nextLevel = (): number => (highest += 1);
const countOpen = (): number => views.length + countOverlays();

const placeInHistory = (): number => window.navigation.currentEntry?.index ?? 0;

let isFollowing = false;
let steps = 0;
let place = 0;
function note(): void {
  steps = stepsIntoPage();
  place = placeInHistory();
}

function addSteps(): void {
  if (!isFollowing) return;
  note();
  while (steps < countOpen()) {
    window.history.pushState({ ...window.history.state, steps: steps + 1 }, '');
    note();
  }
}

function follow(): void {
  const before = { steps, place };
  note();
  if (place >= before.place || steps >= before.steps) return;
  if (countOpen() <= steps) return window.history.back();
  if (countOverlays()) askTopmostToClose();
  else views.at(-1)?.leave();
  // Something may have stayed open, or asks first.
  setTimeout(addSteps);
}

function beginToFollow(): () => void {
  isFollowing = true;
  addSteps();
  const unsubscribe = subscribeToOverlays(addSteps);
  window.addEventListener('popstate', follow);
  return () => {
    isFollowing = false;
    unsubscribe();
    window.removeEventListener('popstate', follow);
  };
}

let stop: (() => void) | undefined;

/** Stands in the frame of phone-wide pages. A phone that is then held sideways has no such frame, but the same way back. */
export function useWayBack(): void {
  useEffect(() => {
    // Without it nobody can tell the way back from the way on.
    if (!('navigation' in window)) return;
    stop ??= beginToFollow();
    return () => {
      if (isTouchOnly()) return;
      stop?.();
      stop = undefined;
    };
  }, []);
}

/** For as long as `isOpen` holds, a phone's way back calls `leave`, unless something lies above. */
export function useStepIn(isOpen: boolean, leave: () => void): void {
  const latest = useLatest(leave);
  // Of two that open together, as after a reload, the inner one lies above: it is drawn second, but its effects run first.
  const level = useMemo(() => (isOpen ? nextLevel() : 0), [isOpen]);
  useEffect(() => {
    if (!level) return;
    const view = { level, leave: () => latest.current() };
    views.push(view);
    views.sort((one, other) => one.level - other.level);
    addSteps();
    return () => void views.splice(views.indexOf(view), 1);
  }, [level, latest]);
}
