import { useEffect, useState } from 'react';
import { hasOpenOverlay, subscribeToOverlays } from './escape';

/** Whether a dialog that comes by itself may show: it waits until the user has closed what is open, then it stays. */
export function useClearStage(isWanted: boolean): boolean {
  const [isOn, setOn] = useState(false);
  if (isOn && !isWanted) setOn(false);
  const isWaiting = isWanted && !isOn;
  useEffect(() => {
    if (!isWaiting) return;
    const look = () => {
      if (!hasOpenOverlay()) setOn(true);
    };
    look();
    return subscribeToOverlays(look);
  }, [isWaiting]);
  return isOn && isWanted;
}
