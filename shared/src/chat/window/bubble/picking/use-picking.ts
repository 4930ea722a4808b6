import { useMemo } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import { useOptionalSharingStore } from '@/team/sharing/store';
import type { ChatMessage, ChatMessageType, MessageId } from '@/conversation/types';
import { useChatView, type ChatView } from '../../chat-view';
import { isStoredByService } from './is-stored-by-service';
import { useOptionalStore } from '@/platform/use-optional-store';

type PickingPurpose = 'favourite' | 'share';

/** Returns why messages are being selected. "shown": a favourite is open, whose messages are read-only. */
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

/** Selects a question together with its answer. */
function idsToPick(message: ChatMessage, view: Pick<ChatView, 'findPartner'>): number[] {
  const partner = view.findPartner(message.id, message.type);
  const isPair = partner && new Set<ChatMessageType>([message.type, partner.type]).size === 2;
  const isQuestionWithAnswer =
    isPair && [message, partner].every(({ type }) => type === 'USER' || type === 'SYSTEM');
  return (isQuestionWithAnswer ? [message, partner] : [message])
    .filter(isStoredByService)
    .map(({ id }) => Number(id));
}

export function usePickingActions() {
  const view = useChatView();
  const navigation = navigationContext.useOptionalStoreApi();
  const sharing = useOptionalSharingStore();
  return useMemo(
    () => ({
      startPicking(purpose: PickingPurpose, first: ChatMessage) {
        navigation?.getState().setSelectedMessages(idsToPick(first, view));
        if (purpose === 'share') sharing?.getState().setChatSharingMode(true);
        else navigation?.getState().setChatFavoriteMode(true);
      },
      toggleMessageSelection(message: ChatMessage) {
        const ids = idsToPick(message, view);
        navigation?.getState().setSelectedMessages((picked) => {
          const others = picked.filter((id) => !ids.includes(Number(id)));
          return picked.some((id) => String(id) === String(message.id)) ? others : [...others, ...ids];
        });
      },
    }),
    [view, navigation, sharing],
  );
}
