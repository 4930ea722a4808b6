import { useToast } from '@/design/theme';
import type { ProspectCompany } from '@/prospects/data/company';
import { chatContext } from '@/conversation/chat-context';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { useStreamState } from '@/conversation/use-chat-messages';
import type { ComposerRequest } from '../../../window/slots';
import { whenAccepted } from '../../follow-ups/when-accepted';

const FIND_PEOPLE = '请帮我挖掘该公司的关键联系人';

/** Hands a company to the assistant of this chat, with words to begin from. */
export function useAskAbout(
  company: ProspectCompany | null,
  chatId: number,
  onOpenComposer: (request: ComposerRequest) => void,
) {
  const chat = chatContext.useStoreApi();
  const toast = useToast();
  // A question sent into a running answer would cut it off.
  const isBusy = useStreamState(chatId, (state) => state.isGenerating || state.isReconnecting);
  const ask = (presetMessage: string, autoSend = false) => {
    if (!company) return;
    onOpenComposer({
      quotes: [buildCompanyBasicQuote(company)],
      targetConversationId: chatId,
      forceNewChat: false,
      presetMessage,
      autoSend,
    });
  };
  const findPeople = () => {
    whenAccepted(chat.getState(), chatId, FIND_PEOPLE, () => toast.success('挖掘联系人任务已开始'));
    ask(FIND_PEOPLE, true);
  };
  return { ask: (prompt: string) => ask(prompt), findPeople: isBusy ? null : findPeople };
}
