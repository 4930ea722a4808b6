import { Copy, MessageCircle, Play, Plus } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useStreamState } from '@/conversation/use-chat-messages';
import { Button, IconButton } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { AgentAvatar } from '@/design/icons-product';
import { ContentCard, ListRow, Loaded, Page, RowList } from '@/design/screen';
import { WaitingArea } from '@/platform/waiting';
import {
  buildAgentHubUrl,
  buildAgentNewUrl,
  buildAgentUrl,
  navigateAgentUrl,
  useAgentRoute,
} from '../address';
import { CreateAgentView } from '../editor/CreateAgentView';
import { agentToCreateRequest } from '../model/new-agent';
import type { AcquisitionAgent } from '../model/record';
import { chatOfAgent } from '../model/run-chat';
import { useAgentContext, useAgentStore } from '../store';

/** All agents of the user, or the form of the one that the address names. */
export default function AgentPage() {
  const isOpen = useAgentContext((state) => state.editor !== null);
  const isOpening = useFormOfAddress();
  if (isOpen) return <CreateAgentView />;
  return isOpening ? <WaitingArea /> : <AgentList />;
}

/** The address opens a form, and a form that was left leads back to the list. Tells whether one is on its way. */
function useFormOfAddress(): boolean {
  const store = useAgentStore();
  const [isOpening, setOpening] = useState(false);
  const { agentId, isNew, copyFromId } = useAgentRoute();
  useEffect(() => {
    const { editAgent, openCreateModal, restoreCreateView, agents } = store.getState();
    const copied = agents.find(({ id }) => id === copyFromId);
    if (agentId) {
      setOpening(true);
      void editAgent(agentId).then(() => setOpening(false));
    } else if (isNew) void openCreateModal(copied && { ...agentToCreateRequest(copied), name: '' });
    else void restoreCreateView();
    return store.subscribe(({ editor }, before) => {
      if (before.editor && !editor && (agentId || isNew)) navigateAgentUrl(buildAgentHubUrl());
    });
  }, [store, agentId, isNew, copyFromId]);
  return isOpening;
}

function AgentList() {
  const agents = useAgentContext((state) => state.agents);
  const isKnown = useAgentContext((state) => state.agentsLoaded);
  const failure = useAgentContext((state) => state.agentsFailure);
  const retry = useAgentContext((state) => state.refreshAgents);
  const create = (
    <Button tone="primary" Icon={Plus} onClick={() => navigateAgentUrl(buildAgentNewUrl())}>
      新建获客任务
    </Button>
  );
  return (
    <Page title="获客任务" actions={agents.length ? create : null}>
      <ContentCard holdsRows>
        <Loaded
          reading={{ data: isKnown ? agents : undefined, failure, retry }}
          name="获客任务"
          empty={<EmptyNotice text="还没有获客任务，先找第一批客户">{create}</EmptyNotice>}
        >
          {(known) => (
            <RowList label="获客任务">
              {known.map((agent) => (
                <AgentRow key={agent.id} agent={agent} />
              ))}
            </RowList>
          )}
        </Loaded>
      </ContentCard>
    </Page>
  );
}

function AgentRow({ agent }: { agent: AcquisitionAgent }) {
  const { copyAgent, runAgentHeadless, openAgentConversation } = useAgentStore().getState();
  const { id, name, avatar_url, description, audience_card: card, schedule_enabled } = agent;
  const chatId = chatOfAgent(agent);
  const isRunning = useStreamState(
    chatId ?? '',
    (state) => chatId !== null && (state.isGenerating || state.isReconnecting),
  );
  return (
    <ListRow
      name={name}
      second={description}
      leading={<AgentAvatar avatarUrl={avatar_url ?? null} name={name} size={36} />}
      facts={[{ text: `已找到 ${card?.customer_count ?? 0} 家` }, schedule_enabled && { text: '自动运行' }]}
      end={isRunning || card?.is_running ? '运行中' : null}
      tools={
        <>
          <IconButton
            Icon={Play}
            label={`运行${name}`}
            disabled={isRunning}
            onClick={() => void runAgentHeadless(id)}
          />
          {chatId ? (
            <IconButton
              Icon={MessageCircle}
              label={`打开${name}的对话`}
              onClick={() => void openAgentConversation(chatId)}
            />
          ) : null}
          <IconButton Icon={Copy} label={`复制${name}`} onClick={() => void copyAgent(id)} />
        </>
      }
      onOpen={() => navigateAgentUrl(buildAgentUrl(id))}
    />
  );
}
