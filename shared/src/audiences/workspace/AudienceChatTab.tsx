import { EmbeddedChat } from '@/conversation/slots';
import type { ChatId } from '@/conversation/types';

/** What is pressed in the chat stands, or opens, beside it. */
const OPENS_HERE = { chatCard: '潜客列表已在左侧展示', company: null };

interface AudienceChatTabProps {
  chatId: ChatId;
  title: string;
  /** A run goes on there. */
  busy: boolean;
}

/** The chat in which an audience's runs take place. */
export const AudienceChatTab = ({ chatId, title, busy }: AudienceChatTabProps) => (
  <EmbeddedChat
    chat={{ id: Number(chatId), name: title }}
    busy={busy}
    showBatchActions
    blockedActionCopy={OPENS_HERE}
    composerPlaceholder="想找什么样的客户？直接说，例如：英国做烘焙包装的连锁店"
  />
);
