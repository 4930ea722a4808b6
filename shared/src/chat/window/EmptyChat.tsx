import { Suspense, type ReactNode } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { LoadingArea } from '@/platform/loading-area';
import { Landing } from '../landing/Landing';
import { SIDE_GAP, type WindowFlags } from './model/flags';
import type { Preview } from './previews/ChatPreviews';
import type { useWindowFacts } from './model/use-window-facts';

const loadAgentStates = () => import('../landing/agent/AgentChatEmptyState');
const AgentChatEmptyState = lazyPart(async () => (await loadAgentStates()).AgentChatEmptyState);
const AgentTextOnlyEmptyState = lazyPart(async () => (await loadAgentStates()).AgentTextOnlyEmptyState);

interface EmptyChatProps {
  facts: ReturnType<typeof useWindowFacts>;
  flags: WindowFlags;
  /** Replaces an agent's introduction. */
  agentText: string | undefined;
  composer: ReactNode;
  onOpenAgentSettings(): void;
  onPreview(preview: Preview): void;
}

/** Start page of a chat without messages: an agent's introduction, or the landing page. */
export function EmptyChat(props: EmptyChatProps) {
  const { facts, flags, agentText, composer, onOpenAgentSettings, onPreview } = props;
  const { chat } = facts;
  const hasFavorite = useNavigationContext((state) => state.selectedGroupId !== null);
  // Favourites have no composer, so the landing page would be useless.
  if (facts.isFavoriteView)
    return <EmptyNotice text={hasFavorite ? '收藏的消息已在原对话中删除' : '选择一个收藏，在这里查看'} />;
  if (flags.isAgentEmptyChat)
    return (
      <Suspense fallback={<LoadingArea />}>
        {agentText ? (
          <AgentTextOnlyEmptyState text={agentText} />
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
      chatId={facts.chatId}
      isPhone={facts.isPhone}
      isEmbedded={facts.isEmbedded}
      isOrgMember={facts.isOrgMember}
      promotions={flags.promotions}
      composer={composer}
      onCasePress={(item) => onPreview({ kind: 'case', item })}
      onUrlPreview={(link) => onPreview({ kind: 'link', ...link })}
    />
  );
}
