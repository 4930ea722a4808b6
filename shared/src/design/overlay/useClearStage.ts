import { useEffect, useEffectEvent, useState } from 'react';
import { isStageClear, subscribeToOverlays } from './escape';
import { isAboutToWrite, isWriting } from './writing';

/** Whoever closes a menu, leaves a field or presses anything is often on the way to the next thing. */
const NEXT_STEP_MS = 500;

/**
 * Whether a dialog that comes by itself may show: it waits until the user has closed what is open, left the field in
 * which he writes, and made a pause; then it stays. What `fetchPart` brings is there by then: code that came later would
 * open the dialog in the middle of what has been begun meanwhile.
 */
export function useClearStage(isWanted: boolean, fetchPart?: () => Promise<unknown>): boolean {
  const [isOn, setOn] = useState(false);
  if (isOn && !isWanted) setOn(false);
  const isWaiting = isWanted && !isOn;
  const fetch = useEffectEvent(async () => fetchPart?.());
  useEffect(() => {
    if (!isWaiting) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const watch = new AbortController();
    const { signal } = watch;
    const look = () => {
      timer = undefined;
      if (!isStageClear() || isWriting()) return;
      if (isAboutToWrite()) lookSoon();
      else setOn(true);
    };
    const lookSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(look, NEXT_STEP_MS);
    };
    const putOff = () => {
      if (timer) lookSoon();
    };
    const begin = () => {
      if (signal.aborted) return;
      lookSoon();
      document.addEventListener('focusout', lookSoon, { signal });
      for (const press of ['keydown', 'pointerdown'])
        document.addEventListener(press, putOff, { capture: true, signal });
      signal.addEventListener('abort', subscribeToOverlays(lookSoon));
    };
    // What could not be fetched is tried again by drawing it.
    fetch().then(begin, begin);
    return () => {
      watch.abort();
      clearTimeout(timer);
    };
  }, [isWaiting]);
  return isOn && isWanted;
}
