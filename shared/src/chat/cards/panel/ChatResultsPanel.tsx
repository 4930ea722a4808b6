import { Suspense } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import type { SidePanelProps } from './props';
import { useChatCardSidebar } from './use-chat-card-sidebar';

const ChatCardRightPanel = lazyPart(async () => (await import('./ChatCardRightPanel')).ChatCardRightPanel);

/** The chat window's side panel. */
export function ChatResultsPanel(props: SidePanelProps) {
  const panel = useChatCardSidebar(props);
  const { isOpen, agentId } = panel.state;
  return (
    <>
      {/* Also there while the panel is closed, to measure the room beside the chat. */}
      <span ref={panel.place} hidden />
      {/* An agent's settings take the place of the tabs. */}
      {!props.disableChatCardSidebar && (isOpen || agentId !== null) ? (
        <Suspense>
          <ChatCardRightPanel chatWindow={props} panel={panel} />
        </Suspense>
      ) : null}
    </>
  );
}
