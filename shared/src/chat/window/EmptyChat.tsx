import type { ReactNode } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { chatContext } from '@/conversation/chat-context';
import { PlainLanding } from './landing/PlainLanding';
import type { WindowFlags } from './model/flags';
import type { Preview } from './previews/ChatPreviews';
import { AgentLanding } from './slots';
import type { ChatWindowProps } from './window-props';

interface EmptyChatProps {
  outer: ChatWindowProps;
  chatId: number;
  flags: WindowFlags;
  isOrgMember: boolean;
  composer: ReactNode;
  onOpenAgentSettings(): void;
  onPreview(preview: Preview): void;
}

/** A chat without messages: an agent introduces itself, any other chat greets. */
export function EmptyChat(props: EmptyChatProps) {
  const { outer, chatId, flags, isOrgMember, composer, onOpenAgentSettings, onPreview } = props;
  const chat = useNavigationContext((state) => state.selectedConversation);
  const isFavoriteView = useNavigationContext((state) => state.isFavoriteMode);
  const navigation = navigationContext.useStoreApi();
  const session = chatContext.useStoreApi();
  // Nobody can write here, so there is nobody to greet.
  if (isFavoriteView) return <EmptyNotice text="选择一个收藏，在这里查看" />;
  if (flags.isAgentEmpty)
    return (
      <AgentLanding
        agentId={Number(chat?.agent_id)}
        name={chat?.agent_name || chat?.name || '新对话'}
        avatarUrl={chat?.agent_avatar_url ?? null}
        isPhone={outer.isMobile}
        text={outer.agentEmptyStateText}
        onOpenSettings={onOpenAgentSettings}
        onReply={(text) => {
          navigation.getState().setChatInput(text);
          session.getState().setInputFocused(true);
        }}
      />
    );
  return (
    <PlainLanding
      chatId={chatId}
      isPhone={outer.isMobile}
      isOrgMember={isOrgMember}
      disableTour={flags.isTourDisabled}
      promotions={flags.promotions}
      composer={composer}
      onOpenCase={(item) => onPreview({ kind: 'case', item })}
      onOpenLink={(link) => onPreview({ kind: 'link', ...link })}
    />
  );
}
