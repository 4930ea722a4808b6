import { useEffect, useEffectEvent, useState } from 'react';
import {
  hasSeenChatPromoLargeCardPreview,
  markChatPromoLargeCardPreviewSeen,
} from '@/core/tracking/promotion-preview-flag';
import { hasOpenOverlay } from '@/design/overlay';
import { useNavigationUIContext } from '@/routing/navigation-ui';

/** After a start others make up their minds first. */
const QUIET_MS = 1500;

/**
 * Shows the announcement once by itself to each user of this device, and only when it can be seen: nothing else opens
 * by itself, no tour runs, no dialog lies over it, and the user is not writing: it would stand on the text box.
 */
export function useFirstLook(userId: string | null, isWriting: boolean, show: () => void): void {
  const [due, setDue] = useState<string | null>(null);
  const isQuiet = useNavigationUIContext((state) => state.autoPopupActive === null && !state.globalLoading);
  const isFree = isQuiet && !isWriting;
  const open = useEffectEvent(show);
  useEffect(() => {
    if (!userId) return;
    let isWanted = true;
    void hasSeenChatPromoLargeCardPreview(userId).then((hasSeen) => {
      if (isWanted) setDue(hasSeen ? null : userId);
    });
    return () => {
      isWanted = false;
    };
  }, [userId]);
  useEffect(() => {
    if (!isFree || !due || due !== userId) return;
    const timer = setInterval(() => {
      if (document.hidden || hasOpenOverlay()) return;
      open();
      setDue(null);
      void markChatPromoLargeCardPreviewSeen(due);
    }, QUIET_MS);
    return () => clearInterval(timer);
  }, [isFree, due, userId]);
}
