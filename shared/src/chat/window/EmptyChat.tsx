import { Suspense, type ReactNode } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { LoadingArea } from '@/platform/loading-area';
import { Landing } from '../landing/Landing';
import { SIDE_GAP, type WindowFlags } from './model/flags';
import type { Preview } from './previews/ChatPreviews';
import type { ChatWindowProps } from './window-props';

const loadAgentStates = () => import('../landing/agent/AgentChatEmptyState');
const AgentChatEmptyState = lazyPart(async () => (await loadAgentStates()).AgentChatEmptyState);
const AgentTextOnlyEmptyState = lazyPart(async () => (await loadAgentStates()).AgentTextOnlyEmptyState);

interface EmptyChatProps {
  windowProps: ChatWindowProps;
  chatId: number;
  flags: WindowFlags;
  isOrgMember: boolean;
  composer: ReactNode;
  onOpenAgentSettings(): void;
  onPreview(preview: Preview): void;
}

/** Start page of a chat without messages: an agent's introduction, or the landing page. */
export function EmptyChat(props: EmptyChatProps) {
  const { windowProps, chatId, flags, isOrgMember, composer, onOpenAgentSettings, onPreview } = props;
  const chat = useNavigationContext((state) => state.selectedConversation);
  const isFavoriteView = useNavigationContext((state) => state.isFavoriteMode);
  const hasFavorite = useNavigationContext((state) => state.selectedGroupId !== null);
  // Favourites have no composer, so the landing page would be useless.
  if (isFavoriteView)
    return <EmptyNotice text={hasFavorite ? '收藏的消息已在原对话中删除' : '选择一个收藏，在这里查看'} />;
  if (flags.isAgentEmptyChat)
    return (
      <Suspense fallback={<LoadingArea />}>
        {windowProps.agentEmptyStateText ? (
          <AgentTextOnlyEmptyState text={windowProps.agentEmptyStateText} />
        ) : (
          <AgentChatEmptyState
            agentId={Number(chat?.agent_id)}
            agentName={chat?.agent_name ?? ''}
            agentAvatarUrl={chat?.agent_avatar_url ?? null}
            insetRight={flags.room.right ? flags.room.right + SIDE_GAP : undefined}
            onOpenAgentConfig={onOpenAgentSettings}
          />
        )}
      </Suspense>
    );
  return (
    <Landing
      chatId={chatId}
      isPhone={windowProps.isMobile}
      isEmbedded={windowProps.embeddedInSidebar ?? false}
      isOrgMember={isOrgMember}
      promotions={flags.promotions}
      composer={composer}
      onCasePress={(item) => onPreview({ kind: 'case', item })}
      onUrlPreview={(link) => onPreview({ kind: 'link', ...link })}
    />
  );
}
