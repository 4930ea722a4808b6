import { useRef, useState, type MouseEvent as ReactMouseEvent } from 'react';

/** Time to notice that a dialog has opened. */
const REACTION_MS = 1500;
/** A hand may move this far between two clicks. */
const STILL_PX = 8;

let lastClick: MouseEvent | undefined;
/** Starts recording clicks for `useIgnoreRepeatedClick`; called once at startup. */
export function trackClicks(): void {
  // Keys that press a button cause clicks without a place. After them a click is no repetition, even if the mouse has not moved.
  const onClick = (event: MouseEvent) => (lastClick = event.detail ? event : undefined);
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'Enter') lastClick = undefined;
  };
  document.addEventListener('click', onClick, true);
  document.addEventListener('keydown', onKeyDown, true);
}

/**
 * Returns a click handler for a dialog. It ignores repetitions of the click before the dialog opened: users click again when nothing
 * seems to happen, and would hit a control of the dialog, often the confirm button.
 */
export function useIgnoreRepeatedClick(): (event: ReactMouseEvent) => void {
  const [opening] = useState(() => ({ click: lastClick, time: performance.now() }));
  const hasOwnClick = useRef(false);
  return (event) => {
    const { click, time } = opening;
    const isSamePlace =
      click && Math.hypot(event.clientX - click.clientX, event.clientY - click.clientY) <= STILL_PX;
    // The count of a click rises as long as the user clicks without a pause.
    const isRepeated =
      event.detail > 1 || (event.detail && isSamePlace && performance.now() - time < REACTION_MS);
    if (isRepeated && !hasOwnClick.current) {
      event.preventDefault();
      event.stopPropagation();
    } else hasOwnClick.current = true;
  };
}
