import { useRef, useState, type MouseEvent as ReactMouseEvent } from 'react';
import { TIME_TO_NOTICE_MS } from '@/platform/pause';

/** A hand may move this far between two clicks. */
const STILL_PX = 8;
/** Choices confirm nothing, and are often made quickly. */
const CHOICES = 'input,label,[role=radio],[role=switch]';

/** Time after the opening in which a click on an element may be a repetition. */
function timeToNotice(element: Element): number {
  if (element.closest('[data-continues-click]')) return 0;
  return element.closest(CHOICES) ? TIME_TO_NOTICE_MS / 2 : TIME_TO_NOTICE_MS;
}

let lastClick: MouseEvent | undefined;
// After a key a click is no repetition, even if the mouse has not moved. Keys that press a button cause clicks without a count.
const onClick = (event: MouseEvent) => (lastClick = event.detail ? event : undefined);
const onKeyDown = ({ key }: KeyboardEvent) => {
  if (key === 'Enter') lastClick = undefined;
};
/** Starts recording clicks for `useIgnoreRepeatedClick`; called once at startup. */
export function trackClicks(): void {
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
    const isEarly = performance.now() - time < timeToNotice(event.target as Element);
    // The count rises as long as the user clicks without a pause.
    const isRepeated = event.detail > 1 || (event.detail && isSamePlace && isEarly);
    if (isRepeated && !hasOwnClick.current) {
      event.preventDefault();
      event.stopPropagation();
    } else hasOwnClick.current = true;
  };
}
