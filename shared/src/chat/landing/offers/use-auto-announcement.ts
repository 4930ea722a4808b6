import { useEffect, useEffectEvent, useState } from 'react';
import {
  hasSeenChatPromoLargeCardPreview,
  markChatPromoLargeCardPreviewSeen,
} from '@/core/tracking/promotion-preview-flag';
import { hasOpenOverlay } from '@/design/overlay';
import { isAutoOpenSuspended } from '@/platform/auto-open';
import { useNavigationUIContext } from '@/routing/navigation-ui';

/** Waits for other automatic dialogs after a start. */
const DELAY_MS = 1500;
/** An answer that is being written, or waits for the user. */
const OPEN_ANSWER = '[aria-label="停止"], [data-open-question]';

/**
 * Expands the announcement once for each user of this device. Waits until nothing else has opened automatically, no tour is
 * running, no dialog is open, and nothing happens at the end of the chat, which it would cover: no answer, no text in the text box.
 */
export function useAutoAnnouncement(userId: string | null, isWriting: boolean, show: () => void): void {
  const [pendingUserId, setPendingUserId] = useState<string | null>(null);
  const isQuiet = useNavigationUIContext((state) => state.autoPopupActive === null && !state.globalLoading);
  const canOpen = isQuiet && !isWriting;
  const open = useEffectEvent(show);
  useEffect(() => {
    if (!userId) return;
    let isCurrent = true;
    void hasSeenChatPromoLargeCardPreview(userId).then((hasSeen) => {
      if (isCurrent) setPendingUserId(hasSeen ? null : userId);
    });
    return () => {
      isCurrent = false;
    };
  }, [userId]);
  useEffect(() => {
    if (!canOpen || !pendingUserId || pendingUserId !== userId) return;
    const timer = setInterval(() => {
      const isBusy = isAutoOpenSuspended() || hasOpenOverlay() || document.querySelector(OPEN_ANSWER);
      if (document.hidden || isBusy) return;
      open();
      setPendingUserId(null);
      void markChatPromoLargeCardPreviewSeen(pendingUserId);
    }, DELAY_MS);
    return () => clearInterval(timer);
  }, [canOpen, pendingUserId, userId]);
}
