import { useMemo } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import { useOptionalSharingStore } from '@/team/sharing/store';
import type { ChatMessage, ChatMessageType, MessageId } from '@/conversation/types';
import { useChatView, type ChatView } from '../../chat-view';
import { isKnownToService } from './known-to-service';
import { useOptionalStore } from '@/platform/use-optional-store';

type PickingPurpose = 'favourite' | 'share';

/** What messages are being picked for. A favourite that is shown counts too: its messages are only for reading. */
export function usePickingMode(): PickingPurpose | 'shown' | null {
  const favourite = useOptionalStore(
    navigationContext.useOptionalStoreApi(),
    ({ chatFavoriteMode, isFavoriteMode }) =>
      chatFavoriteMode ? 'favourite' : isFavoriteMode ? 'shown' : null,
    null,
  );
  const isSharing = useOptionalStore(useOptionalSharingStore(), (state) => state.chatSharingMode, false);
  return isSharing ? 'share' : favourite;
}

export const useIsPicked = (id: MessageId): boolean =>
  useOptionalStore(
    navigationContext.useOptionalStoreApi(),
    ({ selectedMessages }) => selectedMessages.some((picked) => String(picked) === String(id)),
    false,
  );

/** A question goes with its answer, and the answer with its question. */
function pickedTogether(message: ChatMessage, view: Pick<ChatView, 'findPartner'>): number[] {
  const partner = view.findPartner(message.id, message.type);
  const isPair = partner && new Set<ChatMessageType>([message.type, partner.type]).size === 2;
  const belongs = isPair && [message, partner].every(({ type }) => type === 'USER' || type === 'SYSTEM');
  return (belongs ? [message, partner] : [message]).filter(isKnownToService).map(({ id }) => Number(id));
}

export function usePickingActions() {
  const view = useChatView();
  const navigation = navigationContext.useOptionalStoreApi();
  const sharing = useOptionalSharingStore();
  return useMemo(
    () => ({
      startPicking(purpose: PickingPurpose, first: ChatMessage) {
        navigation?.getState().setSelectedMessages(pickedTogether(first, view));
        if (purpose === 'share') sharing?.getState().setChatSharingMode(true);
        else navigation?.getState().setChatFavoriteMode(true);
      },
      toggleMessageSelection(message: ChatMessage) {
        const ids = pickedTogether(message, view);
        navigation?.getState().setSelectedMessages((picked) => {
          const others = picked.filter((id) => !ids.includes(Number(id)));
          return picked.some((id) => String(id) === String(message.id)) ? others : [...others, ...ids];
        });
      },
    }),
    [view, navigation, sharing],
  );
}
