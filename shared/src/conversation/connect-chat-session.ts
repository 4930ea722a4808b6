import type { StoreApi } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvents } from '@/platform/events';
import { afterFirstScreen } from '@/platform/later-part';
import { onReturn } from '@/platform/on-return';
import type { ChatContextValue } from './chat-context';
import type { ChatSession } from './chat-session';
import { loadConnectionModule } from './stream/chat-streams';

/** Connects a session to the signed-in user, the network and events; returns a function to disconnect it. */
export function connectChatSession(
  session: ChatSession,
  store: StoreApi<ChatContextValue>,
  auth: StoreApi<AuthContextValue>,
): () => void {
  const handleAuth = ({ authData }: AuthContextValue) => {
    const { accessToken = '', userId = '' } = authData ?? {};
    session.setAccount(accessToken && userId ? { accessToken, userId } : null);
    if (!authData) session.signOut();
  };
  handleAuth(auth.getState());
  const handleSignOut = () => {
    emitCrossPlatformEvent('chat:composerEnding');
    session.signOut();
    void session.stored.endCopies();
    store.getState().clearComposerDraft();
  };

  const stops = [
    auth.subscribe(handleAuth),
    subscribeCrossPlatformEvents({
      'chat:reportPreviewOpen'(payload) {
        // The panel itself decides whether to show what an answer has produced.
        if (payload?.byAnswer) return;
        const { watched } = session.poll;
        // A report of another chat must not open an empty panel beside this one.
        if (watched !== null && payload?.chatId && String(payload.chatId) !== String(watched)) return;
        const { setReportPreviewVisable, setReportPreviewMid } = store.getState();
        setReportPreviewVisable(true);
        if (payload?.mid) setReportPreviewMid(payload.mid);
      },
      'chat:deleted'({ chatId }) {
        session.streams.stopGlobalSSEStream(chatId);
        void store.getState().clearCache(chatId);
      },
    }),
    // Messages sent from a phone while this computer slept do not arrive by stream.
    onReturn(() => session.refreshWatched()),
  ];
  const disconnection = new AbortController();
  const { signal } = disconnection;
  window.addEventListener('UzoLogout', handleSignOut, { signal });
  window.addEventListener('pagehide', () => session.streams.abandonUnsent(), { signal });
  window.addEventListener('online', () => session.recovery.resumeAll(), { signal });
  afterFirstScreen(() => loadConnectionModule().then((loaded) => loaded.followWindows(session, signal)));

  return () => {
    for (const stop of stops) stop();
    disconnection.abort();
    session.suspend();
  };
}
