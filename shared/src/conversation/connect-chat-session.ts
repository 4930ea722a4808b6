import type { StoreApi } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { onReturn } from '@/platform/on-return';
import type { ChatContextValue } from './chat-context';
import type { ChatSession } from './chat-session';

/** Lets a session follow the signed-in user, the network and the page's events; gives the way to stop. */
export function connectChatSession(
  session: ChatSession,
  store: StoreApi<ChatContextValue>,
  auth: StoreApi<AuthContextValue>,
): () => void {
  const follow = ({ authData }: AuthContextValue) => {
    const { accessToken = '', userId = '' } = authData ?? {};
    session.setAccount(accessToken && userId ? { accessToken, userId } : null);
    if (!authData) session.signOut();
  };
  follow(auth.getState());
  const unfollow = auth.subscribe(follow);

  const report = subscribeCrossPlatformEvent('chat:reportPreviewOpen', (payload) => {
    // The panel tells by itself whether it shows what an answer has brought.
    if (payload?.byAnswer) return;
    const { watched } = session.poll;
    // A report that begins in another chat must not open an empty panel beside this one.
    if (watched !== null && payload?.chatId && String(payload.chatId) !== String(watched)) return;
    const { setReportPreviewVisable, setReportPreviewMid } = store.getState();
    setReportPreviewVisable(true);
    if (payload?.mid) setReportPreviewMid(payload.mid);
  });
  const deletion = subscribeCrossPlatformEvent('chat:deleted', ({ chatId }) => {
    session.streams.stopGlobalSSEStream(chatId);
    void store.getState().clearCache(chatId);
  });
  const signOut = () => {
    session.signOut();
    store.getState().clearComposerDraft();
  };
  const online = () => session.recovery.resumeAll();
  // What was asked on a phone while this machine slept has no stream any more that would tell of it.
  const stopLooking = onReturn(() => session.readWatched());
  window.addEventListener('UzoLogout', signOut);
  window.addEventListener('online', online);

  return () => {
    unfollow();
    report.remove();
    deletion.remove();
    window.removeEventListener('UzoLogout', signOut);
    window.removeEventListener('online', online);
    stopLooking();
    session.rest();
  };
}
