import { useMemo } from 'react';
import { resolveAgentAvatarInitial } from '@/design/values/agent-avatar';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useOrgContext } from '@/team/store';
import type { ComposerInterrupt } from '@/conversation/types';
import type { ChatView } from '../chat-view';
import type { ChatWindowProps } from '../window-props';
import type { WindowFlags } from './flags';
import type { MessageSource } from './message-source';
import { findPartnerMessage } from './partner';

interface Shown {
  chatId: number;
  source: MessageSource;
  flags: WindowFlags;
  openQuestion: ComposerInterrupt | null;
  scrollToNewest(): void;
}

/** What the rows share. It stays the same record while an answer arrives, or every row would redraw. */
export function useChatView(props: ChatWindowProps, shown: Shown): ChatView {
  const { mode = 'normal', renderMessageExtra, showBatchActions = false } = props;
  const { onOpenSharingProspects, onOpenSharingCompanyDetail } = props;
  const { chatId, source, openQuestion, scrollToNewest } = shown;
  const { ownChat, isTourDisabled } = shown.flags;
  const { feed, update } = source;
  const owner = useNavigationContext((state) => (ownChat ? null : state.selectedConversation?.user_id));
  const ownerName = useOrgContext((state) => {
    const member = owner ? state.members.find(({ user_id }) => user_id === owner) : undefined;
    return member?.nickname ?? member?.username ?? '';
  });
  return useMemo(
    () => ({
      chatId,
      mode,
      exportMode: false,
      ownChat,
      ownerInitial: resolveAgentAvatarInitial(ownerName),
      composerInterrupt: openQuestion,
      disableWalkit: isTourDisabled,
      showBatchActions,
      findPartner: (id, type) => findPartnerMessage(feed.read(), id, type),
      scrollToNewest,
      ...(renderMessageExtra && { renderMessageExtra }),
      ...(update && ownChat && { onSetMessages: update }),
      ...(onOpenSharingProspects && { onOpenSharingProspects }),
      ...(onOpenSharingCompanyDetail && { onOpenSharingCompanyDetail }),
    }),
    [
      chatId,
      mode,
      ownChat,
      ownerName,
      openQuestion,
      isTourDisabled,
      showBatchActions,
      feed,
      scrollToNewest,
      renderMessageExtra,
      update,
      onOpenSharingProspects,
      onOpenSharingCompanyDetail,
    ],
  );
}
