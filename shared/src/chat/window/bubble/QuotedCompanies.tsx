import { emitCrossPlatformEvent } from '@/platform/events';
import { CompanyBasicQuoteChips } from '../../references/CompanyBasicQuoteChips';
import type { ChatMessage, ComposerQuote } from '@/conversation/types';
import { useChatView } from '../chat-view';

/** Chips of the companies that a question refers to; a press opens the company. */
export function QuotedCompanies({
  quotes,
  message,
}: {
  quotes: readonly ComposerQuote[];
  message: ChatMessage;
}) {
  const { chatId, exportMode } = useChatView();
  const open = ({ id, display_name }: ComposerQuote) =>
    emitCrossPlatformEvent('chat:companyBasicDetailOpen', {
      chatId: message.chat_id ?? chatId,
      companyId: id,
      title: display_name,
    });
  return (
    <CompanyBasicQuoteChips
      variant="userBubble"
      quotes={quotes}
      onQuotePress={exportMode ? undefined : open}
    />
  );
}
