import { ChatContext } from '@/conversation/chat-context';
import { FIND_CONTACTS } from '@/conversation/company-prompts';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { useStreamState } from '@/conversation/use-chat-messages';
import { whenAccepted } from '@/conversation/when-accepted';
import { useToast } from '@/design/theme';
import { isBusyState } from '@/conversation/stream-state';
import type { ProspectCompany } from '../data/company';
import { isValidSelectedChatId } from './valid-chat-id';
import type { CompanyProfileActions } from './props';

/** Asks the assistant about a company: in the selected chat, or in a new one. */
export function useCompanyRequests(
  company: ProspectCompany,
  {
    selectedChatId,
    onOpenChatComposer,
  }: Pick<CompanyProfileActions, 'selectedChatId' | 'onOpenChatComposer'>,
) {
  const chat = ChatContext.useStoreApi();
  const toast = useToast();
  const chatId = isValidSelectedChatId(selectedChatId) ? (selectedChatId ?? undefined) : undefined;
  // A message sent during an answer would cancel it.
  const isAnswering = useStreamState(chatId ?? -1, isBusyState);

  function ask(presetMessage: string, { autoSend }: { autoSend?: true } = {}) {
    onOpenChatComposer?.({
      quotes: [buildCompanyBasicQuote(company)],
      presetMessage,
      forceNewChat: chatId === undefined,
      targetConversationId: chatId,
      autoSend,
    });
  }
  /**
   * Sent immediately, and costs points. Success is reported after the service accepted the message; a new chat shows
   * it itself.
   */
  function findContacts() {
    if (!onOpenChatComposer) return;
    if (chatId !== undefined)
      whenAccepted(chat.getState(), chatId, FIND_CONTACTS, () => toast.success('挖掘联系人任务已开始'));
    ask(FIND_CONTACTS, { autoSend: true });
  }
  return {
    hasChat: chatId !== undefined,
    isAnswering: chatId !== undefined && isAnswering,
    ask,
    findContacts,
  };
}
export type CompanyRequests = ReturnType<typeof useCompanyRequests>;
