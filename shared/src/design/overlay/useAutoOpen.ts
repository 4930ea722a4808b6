import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { isAutoOpenSuspended, onAutoOpenResumed } from '@/platform/auto-open';
import { hasOpenOverlay, subscribeToOverlays } from './overlay-stack';
import { isAboutToType, isTyping } from './typing';

/** Time without any activity before a dialog opens. */
const IDLE_MS = 500;

/**
 * Whether a dialog that opens automatically may show. It waits until no other overlay is open, nothing is being typed or uploaded,
 * and the user is idle; once open it stays. `preload` loads the code of the dialog before: otherwise the dialog would
 * appear later, when the user may be busy again.
 */
export function useAutoOpen(isRequested: boolean, preload?: () => Promise<unknown>): boolean {
  const [isOpen, setOpen] = useState(false);
  if (isOpen && !isRequested) setOpen(false);
  const isWaiting = isRequested && !isOpen;
  const load = useEffectEvent(async () => preload?.());
  useEffect(() => {
    if (!isWaiting) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const listeners = new AbortController();
    const { signal } = listeners;
    const check = () => {
      timer = undefined;
      if (isAutoOpenSuspended() || hasOpenOverlay() || isTyping()) return;
      if (isAboutToType()) checkLater();
      // Rendered later, the dialog could take the focus from a field in which the user has begun to type meanwhile.
      else flushSync(() => setOpen(true));
    };
    const checkLater = () => {
      clearTimeout(timer);
      timer = setTimeout(check, IDLE_MS);
    };
    const postpone = () => {
      if (timer) checkLater();
    };
    const start = () => {
      if (signal.aborted) return;
      checkLater();
      document.addEventListener('focusout', checkLater, { signal });
      for (const type of ['keydown', 'pointerdown'])
        document.addEventListener(type, postpone, { capture: true, signal });
      signal.addEventListener('abort', subscribeToOverlays(checkLater));
      signal.addEventListener('abort', onAutoOpenResumed(checkLater));
    };
    // After a failure the dialog loads its code again when it renders.
    load().then(start, start);
    return () => {
      listeners.abort();
      clearTimeout(timer);
    };
  }, [isWaiting]);
  return isOpen && isRequested;
}
