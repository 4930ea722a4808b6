import { Building2 } from 'lucide-react';
import { use } from 'react';
import { belongsToAnother } from '@/core/ownership';
import { activeCompanies, companiesOfCard, countByCard } from '@/prospects/store/company-lists';
import { useOptionalCustomerStore } from '@/prospects/store/store';
import { navigationContext } from '@/navigation/navigation-context';
import { useOptionalOutreachStore } from '@/outreach/store';
import { useOptionalStore } from '@/platform/use-optional-store';
import { useOptionalSharingStore } from '@/team/sharing/store';
import { extractChatCardActionFromMessage } from '@/conversation/results/actions';
import { TourContext } from '@/conversation/tour';
import type { ChatCard, ChatCardMessageAction } from '@/conversation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { numberOrZero, textOrEmpty } from '@/platform/read-value';
import { CardFrame } from './CardFrame';
import { JoinOutreachCard } from './JoinOutreachCard';
import { prospectListText } from './card-texts';
import type { ResultKind } from './kinds';
import { ChatCardActionCardWithWalkit } from './slots';

/** Returns the known number of companies in a list; sends no request. */
function useFoundCount(cardId: number): number {
  const loadedCount = useOptionalStore(
    useOptionalCustomerStore(),
    ({ cardCounts, companies, companiesComplete }) =>
      cardCounts[cardId] ??
      (companiesComplete ? (countByCard(activeCompanies(companies)).get(cardId) ?? 0) : undefined),
    undefined,
  );
  // The chat's record counts all its lists together; used until the companies are loaded.
  const recordedCount = useOptionalStore(
    navigationContext.useOptionalStoreApi(),
    ({ selectedConversation: chat }) =>
      Number(chat?.chat_card_id) === cardId ? (chat?.prospect_company_count ?? 0) : 0,
    0,
  );
  // The companies of a shared chat are not in the user's own lists.
  const sharedCount = useOptionalStore(
    useOptionalSharingStore(),
    ({ sharingCompanies }) => companiesOfCard(sharingCompanies, cardId).length,
    0,
  );
  return Math.max(loadedCount ?? recordedCount, sharedCount);
}

/**
 * Returns the outreach assistant of the open chat. Null if it belongs to another user than the chat, since an assistant only writes to
 * its owner's companies.
 */
function useOutreachAgent(): number | null {
  const chat = useOptionalStore(
    navigationContext.useOptionalStoreApi(),
    (state) => state.selectedConversation,
    null,
  );
  const agentId = Number(chat?.agent_id);
  const agent = useOptionalStore(
    useOptionalOutreachStore(),
    ({ agents }) => agents.find(({ id }) => id === agentId),
    undefined,
  );
  if (chat?.agent_type !== 'linkedin_outreach' || !(agentId > 0)) return null;
  return belongsToAnother(agent, chat.user_id) ? null : agentId;
}

interface Props {
  card: ChatCard;
  onPress(): void;
}

/**
 * Card of a prospect list (a `ChatCard`): opens it or, in an outreach assistant's chat, adds its companies to the pool. With a
 * `chatId`, the first-use tour ("Walkit") may wrap it to explain it.
 */
export function ChatCardActionCard({ chatId, ...props }: Props & { chatId?: number }) {
  const { isExplainingAnswer } = use(TourContext);
  if (chatId === undefined || !isExplainingAnswer) return <ChatCardActionCardView {...props} />;
  return (
    <ChatCardActionCardWithWalkit {...props} chatId={chatId}>
      {(onPress) => <ChatCardActionCardView card={props.card} onPress={onPress} />}
    </ChatCardActionCardWithWalkit>
  );
}

function ChatCardActionCardView({ card, onPress }: Props) {
  const text = prospectListText(card, useFoundCount(card.id));
  const agentId = useOutreachAgent();
  if (agentId) return <JoinOutreachCard cardId={card.id} agentId={agentId} text={text} />;
  return (
    <CardFrame kind="prospects" icon={Building2} text={text} phoneActionLabel="查看列表" onPress={onPress} />
  );
}

export const prospectList: ResultKind<ChatCardMessageAction> = {
  find(answer) {
    const action = extractChatCardActionFromMessage(answer);
    return action ? [{ key: 'chat_card', action }] : [];
  },
  Card: ({ action, chatId, view, onPress }) => (
    // Without a chat, the first-use tour does not explain the card.
    <ChatCardActionCard card={action.card} {...(view.disableWalkit ? {} : { chatId })} onPress={onPress} />
  ),
  open({ card }, { chatId, view }) {
    const [chatCardId, chatCardName] = [numberOrZero(card.id), textOrEmpty(card.title)];
    // On phones, the preview of an example shows its companies itself.
    if (view.onOpenSharingProspects) view.onOpenSharingProspects();
    else emitCrossPlatformEvent('chat:chatCardSidebarOpen', { chatId, chatCardId, chatCardName });
  },
};
