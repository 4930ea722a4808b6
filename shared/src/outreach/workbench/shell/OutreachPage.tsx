import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { useCreditContext } from '@/credit/store';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { GuestNotice } from '@/design/screen';
import { emitCrossPlatformEvent } from '@/platform/events';
import { onReturn } from '@/platform/on-return';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { resumeUnfinishedEnrolments } from '../../enrolment/enrol';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { showOutreachToast } from '../../outreach-toasts';
import { useOutreachContext, useOutreachStore } from '../../store';
import { buildOutreachWorkbenchUrl } from '../../workbench-url';
import { BatchRunProvider } from '../board/BatchRunProvider';
import { StepDraftsProvider } from '../drafts/StepDraftsProvider';
import { OutreachQuickStartFlow } from '../quick-start/OutreachQuickStartFlow';
import { isQuickStartInProgress } from '../quick-start/use-quick-start';
import { resolveOutreachLandingSurface } from './landing-surface';
import { OutreachWorkbenchShell } from './OutreachWorkbenchShell';
import styles from './shell.module.css';

export default function OutreachPage() {
  const userId = useAuthContext((state) => state.authData?.userId);
  return (
    <StepDraftsProvider userId={userId}>
      <BatchRunProvider>
        <Landing />
      </BatchRunProvider>
    </StepDraftsProvider>
  );
}

/**
 * Reloads the assistants when the page opens and when the user returns to it. They may have changed on another device, and the
 * user's role in the team decides which colleagues' assistants he sees.
 */
function useRefreshAssistants(): void {
  const store = useOutreachStore();
  // The pool limit depends on the membership and is part of the assistants' response.
  const membership = useCreditContext((state) => state.memberType);
  useEffect(() => {
    const refreshIfLoaded = () => {
      const { agentsLoaded, refreshAgentsInBackground } = store.getState();
      if (agentsLoaded) void refreshAgentsInBackground();
    };
    refreshIfLoaded();
    // Does not interrupt the setup of a first assistant.
    return onReturn(() => {
      if (store.getState().agents.length || !isQuickStartInProgress(store)) refreshIfLoaded();
    });
  }, [store, membership]);
}

/** Completes enrolments that were interrupted when the client was closed. */
function useResumeEnrolments(): void {
  const store = useOutreachStore();
  const isLoaded = useOutreachContext((state) => state.agentsLoaded);
  useEffect(() => {
    if (!isLoaded) return;
    for (const { id } of store.getState().agents)
      void resumeUnfinishedEnrolments(id).then((result) => {
        if (!result) return;
        showOutreachToast(result.message, result.tone);
        emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
      });
  }, [store, isLoaded]);
}

/** Shows the workbench, the quick start of a new assistant, or why neither is available. */
function Landing() {
  useRefreshAssistants();
  useResumeEnrolments();
  const isNew = useCurrentRoutePath() === ROUTES.OUTREACH_NEW;
  const store = useOutreachStore();
  const refresh = useOutreachContext((state) => state.refreshAgents);
  const surface = resolveOutreachLandingSurface({
    isSessionLoading: useAuthContext(({ loading }) => loading),
    isUserKnown: useAuthContext(({ authData }) => authData !== null),
    isSignedIn: useAuthContext(({ isAuthenticated }) => isAuthenticated),
    isLoaded: useOutreachContext((state) => state.agentsLoaded),
    hasFailed: useOutreachContext((state) => state.agentsFailure !== null && !state.isLoadingAgents),
    agentCount: useOutreachContext((state) => state.agents.length),
  });
  // Needs no list of assistants, so it opens even if that has failed to load.
  const opensQuickStart = isNew && (surface === 'workbench' || surface === 'failed');
  const view = opensQuickStart ? 'quick_start' : surface;
  const openWorkbench = async (agentId: number | null) => {
    // Without any assistant in the list, the quick start stays open.
    if (!store.getState().agents.some(({ id }) => id === agentId)) await refresh();
    // The user may have left during the creation.
    if (!navigation.getCurrentRoute().startsWith(ROUTES.OUTREACH)) return;
    navigation.navigate(buildOutreachWorkbenchUrl({ agentId }), { replace: true });
  };
  if (view === 'workbench') return <OutreachWorkbenchShell />;
  return (
    <div className={styles.fullPage}>
      <section aria-label="智能触达">
        {view === 'loading' ? <LoadingComponent isModal={false} /> : null}
        {view === 'signed_out' ? <GuestNotice text="登录后查看你的触达助手" /> : null}
        {view === 'failed' ? (
          <LoadFailure fills text="触达助手加载失败" onRetry={() => void refresh()} />
        ) : null}
        {view === 'quick_start' ? (
          <OutreachQuickStartFlow
            onCompleted={(agentId) => void openWorkbench(agentId)}
            onBack={isNew ? () => navigation.navigate(ROUTES.OUTREACH) : undefined}
          />
        ) : null}
      </section>
    </div>
  );
}
