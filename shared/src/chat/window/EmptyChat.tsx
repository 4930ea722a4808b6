import { Suspense, type ReactNode } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { WaitingArea } from '@/platform/waiting';
import { Landing } from '../landing/Landing';
import { SIDE_GAP, type WindowFlags } from './model/flags';
import type { Preview } from './previews/ChatPreviews';
import type { ChatWindowProps } from './window-props';

const welcome = () => import('../landing/agent/AgentLanding');
const AgentLanding = lazyPart(async () => (await welcome()).AgentLanding);
const AgentTextOnlyEmptyState = lazyPart(async () => (await welcome()).AgentTextOnlyEmptyState);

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
  const hasFavorite = useNavigationContext((state) => state.selectedGroupId !== null);
  // Nobody can write here, so there is nobody to greet.
  if (isFavoriteView)
    return <EmptyNotice text={hasFavorite ? '收藏的消息已在原对话中删除' : '选择一个收藏，在这里查看'} />;
  if (flags.isAgentEmpty)
    return (
      <Suspense fallback={<WaitingArea />}>
        {outer.agentEmptyStateText ? (
          <AgentTextOnlyEmptyState text={outer.agentEmptyStateText} />
        ) : (
          <AgentLanding
            agentId={Number(chat?.agent_id)}
            name={chat?.agent_name ?? ''}
            avatarUrl={chat?.agent_avatar_url ?? null}
            insetRight={flags.room.right ? flags.room.right + SIDE_GAP : undefined}
            onOpenSettings={onOpenAgentSettings}
          />
        )}
      </Suspense>
    );
  return (
    <Landing
      chatId={chatId}
      isPhone={outer.isMobile}
      isEmbedded={outer.embeddedInSidebar ?? false}
      isOrgMember={isOrgMember}
      promotions={flags.promotions}
      composer={composer}
      onOpenCase={(item) => onPreview({ kind: 'case', item })}
      onOpenLink={(link) => onPreview({ kind: 'link', ...link })}
    />
  );
}
