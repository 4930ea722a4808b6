import { AtSign, Mail, RefreshCw } from 'lucide-react';
import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useToast } from '@/design/theme';
import { FIND_ALL_CONTACTS, FIND_NEXT_BATCH, WRITE_MAILS } from '@/conversation/company-prompts';
import { ChatContext } from '@/conversation/chat-context';
import { whenAccepted } from '@/conversation/when-accepted';
import { useStreamState } from '@/conversation/use-chat-messages';
import type { ChatMessage } from '@/conversation/types';
import { buildQuoteFromActionCompany, parseCompanyBasicActions } from '@/conversation/results/actions';
import { isBusyState } from '@/conversation/stream-state';
import { findCompany } from '@/prospects/store/company-lists';
import { useCustomerContext, type CustomerContextValue } from '@/prospects/store/store';
import styles from './follow-ups.module.css';
import { chooseTargets } from './targets';

interface Props {
  message: ChatMessage;
  /** True for the newest answer only. */
  enabled: boolean;
}

/** Buttons for the usual next steps with the companies that an answer found. */
export function ChatBatchActions({ message, enabled }: Props) {
  return enabled && message.chat_id ? <FollowUps message={message} chatId={message.chat_id} /> : null;
}

function isListed(lists: CustomerContextValue, id: number): boolean {
  const company = findCompany(lists, id);
  return company ? !company.is_deleted : !lists.companiesComplete;
}

function FollowUps({ message, chatId }: { message: ChatMessage; chatId: number }) {
  const chat = ChatContext.useStoreApi();
  const toast = useToast();
  // Hidden until the answer is complete: sending a question would interrupt it.
  const isBusy = useStreamState(chatId, isBusyState);
  const { actions } = message;
  const found = useMemo(() => parseCompanyBasicActions(actions), [actions]);
  // Some may have been moved to the recycle bin since.
  const companies = useCustomerContext(useShallow((lists) => found.filter(({ id }) => isListed(lists, id))));
  const targets = chooseTargets(companies, message.message);
  if (isBusy || message.isGenerating || !targets.length) return null;

  const targetQuotes = targets.map(buildQuoteFromActionCompany);
  const ask = (presetChatInput: string, autoSend: boolean, quotes = targetQuotes) => {
    chat
      .getState()
      .enqueueComposerIntent({ quotes, presetChatInput, reuseCurrentConversation: true, autoSend });
  };
  const findContacts = () => {
    whenAccepted(chat.getState(), chatId, FIND_ALL_CONTACTS, () => toast.success('挖掘联系人任务已开始'));
    ask(FIND_ALL_CONTACTS, true);
  };
  return (
    <div className={styles.row} role="group" aria-label="继续处理找到的公司">
      <button type="button" onClick={() => ask(FIND_NEXT_BATCH, true, [])}>
        <RefreshCw size={14} aria-hidden />
        继续找下一批
      </button>
      <button type="button" onClick={() => ask(WRITE_MAILS, false)}>
        <Mail size={14} aria-hidden />
        给这 {targets.length} 家写开发信
      </button>
      <button type="button" onClick={findContacts}>
        <AtSign size={14} aria-hidden />
        先补这 {targets.length} 家的决策人邮箱
      </button>
    </div>
  );
}
