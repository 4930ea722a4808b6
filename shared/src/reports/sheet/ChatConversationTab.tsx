import type { BlockedActionCopy } from '@/conversation/blocked-actions';
import { EmbeddedChat } from '@/conversation/slots';

/** Cards that are pressed in a conversation open beside it; the sheet has no place for customs records alone. */
const OPENS_HERE: Partial<BlockedActionCopy> = { report: null, company: null, chatCard: null };

interface ChatConversationTabProps {
  chatId: number;
  label: string;
  busy: boolean;
}

/** A whole conversation beside the page. */
export const ChatConversationTab = ({ chatId, label, busy }: ChatConversationTabProps) => (
  <EmbeddedChat
    chat={{ id: chatId, name: label }}
    busy={busy}
    openingText="正在打开原对话…"
    blockedActionCopy={OPENS_HERE}
  />
);
