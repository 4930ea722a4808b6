import { useEffect, useState } from 'react';
import { isStageClear, subscribeToOverlays } from './escape';
import { isWriting } from './writing';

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
    // Between two fields nothing has the focus.
    const lookSoon = () => void setTimeout(look);
    look();
    document.addEventListener('focusout', lookSoon);
    const unsubscribe = subscribeToOverlays(look);
    return () => {
      document.removeEventListener('focusout', lookSoon);
      unsubscribe();
    };
  }, [isWaiting]);
  return isOn && isWanted;
}
