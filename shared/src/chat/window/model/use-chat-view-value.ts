import { useCallback } from 'react';
import { resolveAgentAvatarInitial } from '@/design/values/agent-avatar';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useStableRecord } from '@/platform/stable';
import { useOrgContext } from '@/team/store';
import type { ComposerInterrupt } from '@/conversation/types';
import type { ChatView } from '../chat-view';
import type { ChatWindowProps } from '../window-props';
import type { WindowFlags } from './flags';
import type { MessageSource } from './message-source';
import { findPartnerMessage } from './partner';

interface WindowState {
  mode: ChatView['mode'];
  chatId: number;
  source: MessageSource;
  flags: WindowFlags;
  openQuestion: ComposerInterrupt | null;
  scrollToNewest(): void;
}

/**
 * Creates the state shared by the rows. It must stay the same object while an answer streams, otherwise all
 * rows render.
 */
export function useChatViewValue(props: ChatWindowProps, windowState: WindowState): ChatView {
  const { renderMessageExtra, onOpenSharingProspects, onOpenSharingCompanyDetail } = props;
  const { ownChat, disableWalkit } = windowState.flags;
  const { feed, update } = windowState.source;
  const owner = useNavigationContext((state) => (ownChat ? null : state.selectedConversation?.user_id));
  const ownerName = useOrgContext((state) => {
    const member = owner ? state.members.find(({ user_id }) => user_id === owner) : undefined;
    return member?.nickname ?? member?.username ?? '';
  });
  return useStableRecord<ChatView>({
    chatId: windowState.chatId,
    mode: windowState.mode,
    exportMode: false,
    ownChat,
    ownerInitial: resolveAgentAvatarInitial(ownerName),
    composerInterrupt: windowState.openQuestion,
    disableWalkit,
    showBatchActions: props.showBatchActions ?? false,
    findPartner: useCallback((id, type) => findPartnerMessage(feed.read(), id, type), [feed]),
    scrollToNewest: windowState.scrollToNewest,
    ...(renderMessageExtra && { renderMessageExtra }),
    ...(update && ownChat && { onSetMessages: update }),
    ...(onOpenSharingProspects && { onOpenSharingProspects }),
    ...(onOpenSharingCompanyDetail && { onOpenSharingCompanyDetail }),
  });
}
