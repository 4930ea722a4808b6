import { Building2 } from 'lucide-react';
import { use, useSyncExternalStore } from 'react';
import { foundByCards } from '@/prospects/store/by-id';
import { useOptionalCustomerStore } from '@/prospects/store/store';
import { navigationContext } from '@/navigation/navigation-context';
import { useOptionalOutreachStore } from '@/outreach/store';
import { useOptionalSharingStore } from '@/team/sharing/store';
import { TourContext } from '@/conversation/tour';
import type { ChatCard } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { JoinOutreachCard } from './JoinOutreachCard';
import { prospectListText } from './card-texts';
import { ProspectListTour } from './slots';

const nothingToHear = () => () => {};

/** How many companies of a list are known by now; the card itself asks for none. */
function useFoundCount(cardId: number): number {
  const customers = useOptionalCustomerStore();
  const navigation = navigationContext.useOptionalStoreApi();
  const sharing = useOptionalSharingStore();
  const known = useSyncExternalStore(customers?.subscribe ?? nothingToHear, () => {
    const state = customers?.getState();
    const pooled = state?.companiesComplete ? (foundByCards(state.companies).get(cardId) ?? 0) : undefined;
    return state?.cardCounts[cardId] ?? pooled;
  });
  // The chat's own record counts all its lists together: enough until the companies are at hand.
  const recorded = useSyncExternalStore(navigation?.subscribe ?? nothingToHear, () => {
    const chat = navigation?.getState().selectedConversation;
    return Number(chat?.chat_card_id) === cardId ? (chat?.prospect_company_count ?? 0) : 0;
  });
  const shared = useSyncExternalStore(
    sharing?.subscribe ?? nothingToHear,
    () =>
      (sharing?.getState().sharingCompanies as { chat_card_ids?: number[] | null }[] | undefined)?.filter(
        (company) => company.chat_card_ids?.includes(cardId),
      ).length ?? 0,
  );
  return Math.max(known ?? recorded, shared);
}

/** The assistant whose open chat finds people to write to. A colleague's writes to the colleague's companies alone. */
function useOutreachAgent(): number | null {
  const navigation = navigationContext.useOptionalStoreApi();
  const outreach = useOptionalOutreachStore();
  return useSyncExternalStore(navigation?.subscribe ?? nothingToHear, () => {
    const chat = navigation?.getState().selectedConversation;
    const agentId = Number(chat?.agent_id);
    if (chat?.agent_type !== 'linkedin_outreach' || !(agentId > 0)) return null;
    const owner = outreach?.getState().agents.find(({ id }) => id === agentId)?.user_id;
    return owner && chat.user_id && owner !== chat.user_id ? null : agentId;
  });
}

interface Props {
  card: ChatCard;
  onPress(): void;
}

/** The list of prospects that an answer found; in an answer's text the first-use tour comes by. */
export function ProspectListResultCard({ chatId, ...props }: Props & { chatId?: number }) {
  const { isOnAnswer } = use(TourContext);
  if (chatId === undefined || !isOnAnswer) return <ProspectListCard {...props} />;
  return (
    <ProspectListTour {...props} chatId={chatId}>
      {(onPress) => <ProspectListCard card={props.card} onPress={onPress} />}
    </ProspectListTour>
  );
}

function ProspectListCard({ card, onPress }: Props) {
  const text = prospectListText(card, useFoundCount(card.id));
  const agentId = useOutreachAgent();
  if (agentId) return <JoinOutreachCard cardId={card.id} agentId={agentId} text={text} />;
  return <CardFrame kind="prospects" icon={Building2} text={text} invitation="查看列表" onPress={onPress} />;
}
