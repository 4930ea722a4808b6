import { useEffect, useState } from 'react';
import { isStageClear, subscribeToOverlays } from './escape';
import { isWriting } from './writing';

/** Whoever closes a menu or leaves a field is often on the way to the next thing. */
const NEXT_STEP_MS = 500;

/**
 * Whether a dialog that comes by itself may show: it waits until the user has closed what is open and left the field
 * in which he writes, then it stays.
 */
export function useClearStage(isWanted: boolean): boolean {
  const [isOn, setOn] = useState(false);
  if (isOn && !isWanted) setOn(false);
  const isWaiting = isWanted && !isOn;
  useEffect(() => {
    if (!isWaiting) return;
    const look = () => {
      if (isStageClear() && !isWriting()) setOn(true);
    };
    let timer: ReturnType<typeof setTimeout> | undefined;
    const lookSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(look, NEXT_STEP_MS);
    };
    look();
    document.addEventListener('focusout', lookSoon);
    const unsubscribe = subscribeToOverlays(lookSoon);
    return () => {
      clearTimeout(timer);
      document.removeEventListener('focusout', lookSoon);
      unsubscribe();
    };
  }, [isWaiting]);
  return isOn && isWanted;
}
