import { EmbeddedChat } from '@/conversation/slots';
import type { ChatId } from '@/conversation/types';

/** The list of an answer is already visible on the left, and companies open in this panel. */
const BLOCKED_ACTIONS = { chatCard: '潜客列表已在左侧展示', company: null };

interface AudienceChatTabProps {
  chatId: ChatId;
  title: string;
  /** A run is active in the chat. */
  busy: boolean;
}

/** The chat of an audience's runs. */
export const AudienceChatTab = ({ chatId, title, busy }: AudienceChatTabProps) => (
  <EmbeddedChat
    chat={{ id: Number(chatId), name: title }}
    busy={busy}
    showBatchActions
    blockedActionCopy={BLOCKED_ACTIONS}
    composerPlaceholder="想找什么样的客户？直接说，例如：英国做烘焙包装的连锁店"
  />
);
