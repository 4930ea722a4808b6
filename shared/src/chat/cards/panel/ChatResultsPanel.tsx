import type { SidePanelProps } from '../../window/slots';
import { ChatCardRightPanel } from './ChatCardRightPanel';
import { useChatCardSidebar } from './use-chat-card-sidebar';

/** The chat window's side panel. */
export function ChatResultsPanel(props: SidePanelProps) {
  const sidebar = useChatCardSidebar(props);
  return (
    <>
      <span ref={sidebar.place} hidden />
      {props.disabled ? null : <ChatCardRightPanel window={props} sidebar={sidebar} />}
    </>
  );
}
