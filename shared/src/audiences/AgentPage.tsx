import { Suspense, useCallback, useEffect, useRef, useState } from 'react';
import {
  buildAgentUrl,
  navigateAgentUrl,
  replaceAgentUrl,
  useAgentRoute,
  type AgentRouteState,
} from '@/agents/address';
import { listAgents } from '@/agents/calls/agents';
import { ACQUISITION_AGENT, type AcquisitionAgent } from '@/agents/model/record';
import { CreateAgentView } from '@/agents/shared-parts';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { useAuthContext } from '@/core/auth';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { lazyPart } from '@/platform/lazy-part';
import { useOnReturn } from '@/platform/use-on-return';
import { LoadingArea } from '@/platform/loading-area';
import { AudienceGuestView } from './AudienceGuestView';
import { AudienceHub } from './hub/AudienceHub';
import { useReadBegunAudience } from './create/use-audience-form';
import styles from './page.module.css';
import type { AudienceNewProps } from './props';
import { viewOf, type AudienceView } from './view';

const AudienceNew = lazyPart(async () => (await import('./create/AudienceNew')).AudienceNew);
const AudienceWorkspace = lazyPart(
  async () => (await import('./workspace/AudienceWorkspace')).AudienceWorkspace,
);

const open = ({ id }: AcquisitionAgent) => navigateAgentUrl(buildAgentUrl(id));

async function hasAudience(userId: string | undefined): Promise<boolean> {
  if (!userId) return false;
  const answer = await listAgents({ agent_type: ACQUISITION_AGENT });
  return answer.error === undefined && answer.data.items.some(({ user_id }) => user_id === userId);
}

/** The user's audiences: all of them, one at work, or a new one. Which of these stands in the address alone. */
export default function AgentPage() {
  const route = useAgentRoute();
  const isSignedIn = useAuthContext((state) => Boolean(state.authData?.userId));
  const agents = useAgentContext((state) => state.agents);
  const hasFailed = useAgentContext((state) => state.agentsFailure !== null);
  const isLoading = useAgentContext(
    (state) => state.isLoadingAgents || (!state.agentsLoaded && !state.agentsFailure),
  );
  const store = useAgentStore();
  const isEditing = useOpenForm();
  const { chatId, handOver } = useHandOver(route);
  const userId = useAuthContext((state) => state.authData?.userId);
  const readBegun = useReadBegunAudience();
  // Audiences run on their own, and on other devices. Reading an empty list anew takes the form of the first one away.
  useOnReturn(async () => {
    const { agents: known, refreshAgents } = store.getState();
    if (known.length || (!readBegun() && (await hasAudience(userId)))) await refreshAgents({ isQuiet: true });
  }, 0);

  const view = viewOf({ isSignedIn, isEditing, isLoading, hasFailed, agents, route });
  if (view.name === 'workspace') {
    const { id, name } = view.agent;
    return (
      <Suspense fallback={<LoadingArea />}>
        <AudienceWorkspace agentId={id} agentName={name} autoOpenChatId={chatId} />
      </Suspense>
    );
  }
  return (
    <div className={styles.frame}>
      <div className={styles.surface}>
        <Overview view={view} retry={() => store.getState().refreshAgents()} onStarted={handOver} />
      </div>
    </div>
  );
}

interface OverviewProps extends Pick<AudienceNewProps, 'onStarted'> {
  view: Exclude<AudienceView, { name: 'workspace' }>;
  retry: () => Promise<unknown>;
}
/** Whatever is no audience at work. */
function Overview({ view, retry, onStarted }: OverviewProps) {
  switch (view.name) {
    case 'guest':
      return <AudienceGuestView />;
    case 'editor':
      return <CreateAgentView />;
    case 'loading':
      return <LoadingComponent isModal={false} displayText="客群加载中..." />;
    case 'failed':
      return <LoadFailure fills text="客群加载失败" onRetry={retry} />;
    case 'hub':
      return <AudienceHub onSelect={open} />;
    case 'new':
      return (
        <Suspense fallback={<LoadingArea />}>
          <AudienceNew copyFrom={view.copyFrom} onStarted={onStarted} />
        </Suspense>
      );
  }
}

/** A form that was left open elsewhere covers this page only while it fills itself; others wait for their agent. */
function useOpenForm(): boolean {
  const restore = useAgentContext((state) => state.restoreCreateView);
  const [isSettled, setSettled] = useState(false);
  useEffect(() => void restore().then(() => setSettled(true)), [restore]);
  return useAgentContext(({ editor }) => isSettled && editor !== null);
}

/**
 * The first run of a new audience is shown in its workspace, once: whoever comes back later finds no run that begins.
 */
function useHandOver(route: AgentRouteState) {
  const { agentId } = route;
  const refresh = useAgentContext((state) => state.refreshAgents);
  const current = useRef<AgentRouteState>(null);
  useEffect(() => {
    current.current = route;
    return () => void (current.current = null);
  }, [route]);
  const [started, setStarted] = useState<{ agentId: number; chatId: number } | null>(null);
  const isShown = started !== null && started.agentId === agentId;
  useEffect(() => {
    if (!isShown) return;
    return () => setStarted((latest) => (latest?.agentId === agentId ? null : latest));
  }, [isShown, agentId]);
  /** Going back from the workspace leaves out the form that made it. */
  const handOver = useCallback(
    (id: number, chatId: number | null) => {
      // Whoever has gone on to other audiences meanwhile finds it among them.
      if (current.current !== route) return void refresh({ isQuiet: true });
      setStarted(chatId ? { agentId: id, chatId } : null);
      replaceAgentUrl(id);
    },
    [route, refresh],
  );
  return { chatId: isShown ? started.chatId : null, handOver };
}
