import { Suspense } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import type { SidePanelProps } from '../../window/slots';
import { useChatCardSidebar } from './use-chat-card-sidebar';

const ChatCardRightPanel = lazyPart(async () => (await import('./ChatCardRightPanel')).ChatCardRightPanel);

/** The chat window's side panel. */
export function ChatResultsPanel(props: SidePanelProps) {
  const sidebar = useChatCardSidebar(props);
  const { isOpen, agentId } = sidebar.state;
  return (
    <>
      <span ref={sidebar.place} hidden />
      {!props.disableChatCardSidebar && (isOpen || agentId !== null) ? (
        <Suspense>
          <ChatCardRightPanel chatWindow={props} sidebar={sidebar} />
        </Suspense>
      ) : null}
    </>
  );
}
