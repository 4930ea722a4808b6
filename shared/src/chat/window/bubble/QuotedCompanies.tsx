import { Building2 } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { ChatMessage, ComposerQuote } from '../../types';
import { useChatView } from '../chat-view';
import styles from './MessageBubble.module.css';

/** The companies that a question is about; a press opens the company. */
export function QuotedCompanies({
  quotes,
  message,
}: {
  quotes: readonly ComposerQuote[];
  message: ChatMessage;
}) {
  const view = useChatView();
  const open = ({ id, display_name }: ComposerQuote) =>
    emitCrossPlatformEvent('chat:companyBasicDetailOpen', {
      chatId: message.chat_id ?? view.chatId,
      companyId: id,
      title: display_name,
    });
  return (
    <div className={styles.quotes}>
      {quotes.map((quote) => (
        <GeneralPressable
          key={quote.id}
          className={styles.quote}
          hoverType="opacity"
          onPress={quote.type === 'company_basic' && !view.exportMode ? () => open(quote) : undefined}
        >
          <Building2 size={14} strokeWidth={1.8} aria-hidden />
          <span>{quote.display_name}</span>
        </GeneralPressable>
      ))}
    </div>
  );
}
