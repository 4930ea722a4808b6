import type { BlockedActionCopy } from '@/conversation/blocked-actions';
import { EmbeddedChat } from '@/conversation/slots';

/** Cards pressed in the conversation open in the sheet; it has no tab for customs records. */
const OPENS_HERE: Partial<BlockedActionCopy> = { report: null, company: null, chatCard: null };

interface ChatConversationTabProps {
  chatId: number;
  label: string;
  busy: boolean;
}

/** Shows a conversation as a tab of the sheet. */
export const ChatConversationTab = ({ chatId, label, busy }: ChatConversationTabProps) => (
  <EmbeddedChat
    chat={{ id: chatId, name: label }}
    busy={busy}
    openingText="正在打开原对话…"
    blockedActionCopy={OPENS_HERE}
  />
);
