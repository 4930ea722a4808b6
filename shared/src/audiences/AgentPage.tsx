import { Suspense, useCallback, useEffect, useState } from 'react';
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
import { useAuthContext, useIsGuest } from '@/core/auth';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { GuestNotice } from '@/design/screen';
import { lazyPart } from '@/platform/lazy-part';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useLatest } from '@/platform/use-latest';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import { LoadingArea } from '@/platform/loading-area';
import { AudienceGuestView } from './AudienceGuestView';
import { AudienceHub } from './hub/AudienceHub';
import { useReadNewAudienceDraft } from './create/use-audience-form';
import styles from './page.module.css';
import type { AudienceNewProps } from './props';
import { viewOf, type AudienceView } from './view';

const AudienceNew = lazyPart(async () => (await import('./create/AudienceNew')).AudienceNew);
const AudienceWorkspace = lazyPart(
  async () => (await import('./workspace/AudienceWorkspace')).AudienceWorkspace,
);

const openWorkspace = ({ id }: AcquisitionAgent) => navigateAgentUrl(buildAgentUrl(id));

async function hasAudience(userId: string | undefined): Promise<boolean> {
  if (!userId) return false;
  const response = await listAgents({ agent_type: ACQUISITION_AGENT });
  return response.error === undefined && response.data.items.some(({ user_id }) => user_id === userId);
}

/** The page "找客": the hub with all audiences, the workspace of one, or the form for a new one, as the address says. */
export default function AgentPage() {
  const route = useAgentRoute();
  const userId = useAuthContext((state) => state.authData?.userId);
  const agents = useAgentContext((state) => state.agents);
  const hasFailed = useAgentContext((state) => state.agentsFailure !== null);
  const isLoading = useAgentContext(
    (state) => state.isLoadingAgents || (!state.agentsLoaded && !state.agentsFailure),
  );
  const store = useAgentStore();
  const isEditing = useIsFormOpen();
  const { chatId, openFirstRun } = useFirstRunChat(route);
  const readDraft = useReadNewAudienceDraft();
  // Audiences also change through automatic runs and on other devices. Reloading an empty list would unmount the form for
  // the first audience, so it is reloaded only if there is no draft and an audience exists now.
  useOnReturn(async () => {
    const { agents: loadedAgents, refreshAgents } = store.getState();
    if (loadedAgents.length || (!readDraft() && (await hasAudience(userId))))
      await refreshAgents({ isQuiet: true });
  }, EVERY_RETURN);

  const view = viewOf({ isSignedIn: Boolean(userId), isEditing, isLoading, hasFailed, agents, route });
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
        <Overview view={view} retry={() => store.getState().refreshAgents()} onStarted={openFirstRun} />
      </div>
    </div>
  );
}

/** After the session has ended, nothing loads before the next sign-in. */
const Loading = () =>
  useIsGuest() ? (
    <GuestNotice text="登录后查看你的客群" />
  ) : (
    <LoadingComponent isModal={false} displayText="客群加载中..." />
  );

interface OverviewProps extends Pick<AudienceNewProps, 'onStarted'> {
  view: Exclude<AudienceView, { name: 'workspace' }>;
  retry: () => Promise<unknown>;
}
/** All views except the workspace. */
function Overview({ view, retry, onStarted }: OverviewProps) {
  switch (view.name) {
    case 'guest':
      return <AudienceGuestView />;
    case 'editor':
      return <CreateAgentView />;
    case 'loading':
      return <Loading />;
    case 'failed':
      return <LoadFailure fills text="客群加载失败" onRetry={retry} />;
    case 'hub':
      return <AudienceHub onSelect={openWorkspace} />;
    case 'new':
      return (
        <Suspense fallback={<LoadingArea />}>
          <AudienceNew copyFrom={view.copyFrom} onStarted={onStarted} />
        </Suspense>
      );
  }
}

/** Whether an agent's form is open. On entry, only a form with a pending smart fill stays open or is reopened. */
function useIsFormOpen(): boolean {
  const restore = useAgentContext((state) => state.restoreForm);
  const [isRestored, setRestored] = useState(false);
  useEffect(() => void restore().then(() => setRestored(true)), [restore]);
  return useAgentContext(({ editor }) => isRestored && editor !== null);
}

/** Opens the workspace of a new audience with the chat of its first run. Leaving the workspace forgets that chat. */
function useFirstRunChat(route: AgentRouteState) {
  const { agentId } = route;
  const refresh = useAgentContext((state) => state.refreshAgents);
  const currentRoute = useLatest(route);
  const isMounted = useIsMounted();
  const [started, setStarted] = useState<{ agentId: number; chatId: number } | null>(null);
  const isOpen = started !== null && started.agentId === agentId;
  useEffect(() => {
    if (!isOpen) return;
    return () => setStarted((latest) => (latest?.agentId === agentId ? null : latest));
  }, [isOpen, agentId]);
  const openFirstRun = useCallback(
    (id: number, chatId: number) => {
      // `route` is the one on which the user started the run.
      const hasLeft = currentRoute.current !== route || !isMounted();
      if (hasLeft) return void refresh({ isQuiet: true });
      setStarted({ agentId: id, chatId });
      replaceAgentUrl(id);
    },
    [route, currentRoute, isMounted, refresh],
  );
  return { chatId: isOpen ? started.chatId : null, openFirstRun };
}
