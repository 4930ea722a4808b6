import { useMemo } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import { useOptionalSharingStore } from '@/team/sharing/store';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { useChatView, type ChatView } from '../../chat-view';
import { isStoredByService } from './is-stored-by-service';
import { useOptionalStore } from '@/platform/use-optional-store';

type SelectionPurpose = 'favourite' | 'share';

/** Returns why messages are being selected. "viewing": a favourite is open, whose messages are read-only. */
export function useSelectionMode(): SelectionPurpose | 'viewing' | null {
  const favourite = useOptionalStore(
    navigationContext.useOptionalStoreApi(),
    ({ chatFavoriteMode, isFavoriteMode }) =>
      chatFavoriteMode ? 'favourite' : isFavoriteMode ? 'viewing' : null,
    null,
  );
  const isSharing = useOptionalStore(useOptionalSharingStore(), (state) => state.chatSharingMode, false);
  return isSharing ? 'share' : favourite;
}

export const useIsSelected = (id: MessageId): boolean =>
  useOptionalStore(
    navigationContext.useOptionalStoreApi(),
    ({ selectedMessages }) => selectedMessages.some((selectedId) => String(selectedId) === String(id)),
    false,
  );

/** Selects a question together with its answer. */
function idsToSelect(message: ChatMessage, view: Pick<ChatView, 'findPartner'>): number[] {
  const partner = view.findPartner(message.id, message.type);
  const types = [message.type, partner?.type];
  // The partner can also be an error, which is not selected along.
  const isQuestionWithAnswer = types.includes('USER') && types.includes('SYSTEM');
  return (partner && isQuestionWithAnswer ? [message, partner] : [message])
    .filter(isStoredByService)
    .map(({ id }) => Number(id));
}

export function useSelectionActions() {
  const view = useChatView();
  const navigation = navigationContext.useOptionalStoreApi();
  const sharing = useOptionalSharingStore();
  return useMemo(
    () => ({
      startSelection(purpose: SelectionPurpose, first: ChatMessage) {
        navigation?.getState().setSelectedMessages(idsToSelect(first, view));
        if (purpose === 'share') sharing?.getState().setChatSharingMode(true);
        else navigation?.getState().setChatFavoriteMode(true);
      },
      toggleMessageSelection(message: ChatMessage) {
        const ids = idsToSelect(message, view);
        navigation?.getState().setSelectedMessages((selectedIds) => {
          const others = selectedIds.filter((id) => !ids.includes(Number(id)));
          return selectedIds.some((id) => String(id) === String(message.id)) ? others : [...others, ...ids];
        });
      },
    }),
    [view, navigation, sharing],
  );
}
