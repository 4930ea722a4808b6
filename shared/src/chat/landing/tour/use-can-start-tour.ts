import { useEffect, useState } from 'react';
import { hasOpenOverlay } from '@/design/overlay';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { useChatContext } from '@/conversation/chat-context';
import { getReferencedFiles } from '@/conversation/library/file-reference-draft';
import { useStore } from 'zustand';
import { TOUR_STEPS } from '@/conversation/tour';
import { useComposerStore } from '../../composer/use-composer-store';

const CHECK_INTERVAL_MS = 200;

/** Returns true if the start page is complete, its composer is in place and no dialog is open. */
function isPageReady(): boolean {
  const composer = document.querySelector(`[data-tour=${TOUR_STEPS.box}]`);
  return (
    composer !== null &&
    !composer.closest('[data-floating]') &&
    document.querySelector(`[data-tour=${TOUR_STEPS.findCustomers}]`) !== null &&
    document.querySelector('[data-quick-prompts=settled]') !== null &&
    !document.hidden &&
    !hasOpenOverlay()
  );
}

/** Returns true when the tour may start: the user is new, nothing else needs attention, and the composer is empty. */
export function useCanStartTour(isEnabled: boolean): boolean {
  const isNewcomer = useNavigationContext(({ userInfo: user }) => {
    const isInvited = user?.org_status === 'pending' && typeof user.org_id === 'number';
    return Boolean(user?.phone) && !user?.first_accessed && !isInvited;
  });
  const hasNews = useNavigationContext(
    ({ notification }) => Number(notification?.status) === 1 && notification?.is_read === false,
  );
  const isReadingNews = useNavigationUIContext((state) => state.notificationModalOpen);
  const hasText = useNavigationContext((state) => state.chatInput !== '');
  const hasQuotes = useChatContext((state) => state.composerQuotes.length > 0);
  const composer = useComposerStore();
  const hasFiles = useStore(composer.attachments, (state) => state.attachments.length > 0);

  const isUserFree =
    isEnabled && isNewcomer && !hasNews && !isReadingNews && !hasText && !hasQuotes && !hasFiles;
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    if (!isUserFree) return;
    const timer = setInterval(
      () => setReady(isPageReady() && !getReferencedFiles().length),
      CHECK_INTERVAL_MS,
    );
    return () => {
      clearInterval(timer);
      setReady(false);
    };
  }, [isUserFree]);
  return isUserFree && isReady;
}
