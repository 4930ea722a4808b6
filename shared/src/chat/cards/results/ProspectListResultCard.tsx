import { Building2 } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { useOptionalCustomerStore } from '@/prospects/store';
import { useOptionalSharingStore } from '@/team/sharing-store';
import type { ChatCard } from '../../types';
import { CardFrame } from './CardFrame';
import { prospectListText } from './card-texts';

const nothingToHear = () => () => {};

/** How many companies of a list are known by now; the card itself asks for none. */
function useFoundCount(cardId: number): number {
  const customers = useOptionalCustomerStore();
  const sharing = useOptionalSharingStore();
  const found = useSyncExternalStore(
    customers?.subscribe ?? nothingToHear,
    () => customers?.getState().cardLists[cardId]?.companies.length ?? 0,
  );
  const shared = useSyncExternalStore(
    sharing?.subscribe ?? nothingToHear,
    () =>
      (sharing?.getState().sharingCompanies as { chat_card_ids?: number[] | null }[] | undefined)?.filter(
        (company) => company.chat_card_ids?.includes(cardId),
      ).length ?? 0,
  );
  return Math.max(found, shared);
}

/** The list of prospects that an answer found. */
export function ProspectListResultCard({ card, onPress }: { card: ChatCard; onPress(): void }) {
  const { title, status, isFinished, details } = prospectListText(card, useFoundCount(card.id));
  return (
    <CardFrame
      kind="prospects"
      icon={Building2}
      title={title}
      status={{ text: status, isFinished: isFinished || status === '已完成' }}
      details={details}
      onPress={onPress}
    />
  );
}
