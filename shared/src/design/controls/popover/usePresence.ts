import { useEffect, useState } from 'react';

/** Whether something is drawn: while it is shown, and `closeMs` longer so that it can fade out. */
export function usePresence(shown: boolean, closeMs: number): boolean {
  const [lingers, setLingers] = useState(false);
  const [wasShown, setWasShown] = useState(shown);
  if (wasShown !== shown) {
    setWasShown(shown);
    setLingers(!shown);
  }
  useEffect(() => {
    if (!lingers) return;
    const timer = setTimeout(() => setLingers(false), closeMs);
    return () => clearTimeout(timer);
  }, [lingers, closeMs]);
  return shown || lingers;
}
