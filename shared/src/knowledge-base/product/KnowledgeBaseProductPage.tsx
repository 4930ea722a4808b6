import { useEffect, useRef, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { loadedData } from '@/core/reading';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { GuestNotice } from '@/design/screen';
import { openLoginGate } from '@/routing/login-gate';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { useIsMounted } from '@/platform/use-is-mounted';
import { clearKnowledgeBaseOwnerScope } from '../api/owner-scope';
import { isKbCreated } from '../api/task-state';
import { OnboardingView } from '../onboarding/OnboardingView';
import { useKnowledgeBaseStore } from '../store';
import { setKnowledgeBaseCreated, setKnowledgeBaseNav } from '../view/directory';
import { useKbRoute } from '../view/navigate';
import { FilesFrame } from './FilesFrame';
import { FirstBuild } from './FirstBuild';
import { useFailedAttempt } from './first-attempt';
import { MainFrame } from './MainFrame';
import styles from './product.module.css';
import type { KnowledgeBaseProductPageProps } from './props';
import { DEFAULT_SUPPLEMENT_CHOICE } from './SupplementDialog';
import { useProductReadings } from './use-product-readings';
import { useNoopNotice } from './use-noop-notice';
import { useTaskRunner } from './use-task-runner';

const signIn = () => openLoginGate({ redirectTo: NAVIGATION_ROUTES.KNOWLEDGE_BASE });
const noop = () => undefined;

/** Shows the user's knowledge base, or the onboarding to guests. */
export function KnowledgeBaseProductPage(props: KnowledgeBaseProductPageProps) {
  // `authData` stays after a lost session, so that the page is unchanged after signing in again.
  const isSignedIn = useAuthContext((state) => state.authData !== null);
  const isStarting = useAuthContext((state) => state.loading);
  // This page always shows the user's own knowledge base. Runs once, before the first request.
  useState(clearKnowledgeBaseOwnerScope);
  if (isSignedIn) return <OwnPage {...props} />;
  if (isStarting) return <LoadingPage />;
  const { onOpenRoute = noop } = props;
  return (
    <OnboardingView
      guestPreview
      busy={false}
      error={null}
      onSubmit={signIn}
      onGuestStart={signIn}
      onUploadUnavailable={signIn}
      onOpenRoute={onOpenRoute}
    />
  );
}

const LoadingPage = () => <LoadingComponent isModal={false} displayText="正在读取企业档案…" />;

function OwnPage(props: KnowledgeBaseProductPageProps) {
  const { refreshKey = 0 } = props;
  const store = useKnowledgeBaseStore();
  const { view } = useKbRoute();
  const readings = useProductReadings();
  const taskRunner = useTaskRunner(readings);
  const { failure, retry } = readings.overview;
  const overview = loadedData(readings.overview);
  const isMounted = useIsMounted();
  const failedAttempt = useFailedAttempt(store);
  const [attempt, setAttempt] = useState(failedAttempt.restored ?? null);
  const [fileQuery, setFileQuery] = useState('');
  const [supplement, onSupplementChange] = useState(DEFAULT_SUPPLEMENT_CHOICE);
  useNoopNotice(taskRunner);

  // During the first build all views are already open.
  const exists = overview ? isKbCreated(overview) || taskRunner.isRunning : null;
  useEffect(() => {
    if (!overview || exists === null) return;
    setKnowledgeBaseNav(store, overview.nav);
    setKnowledgeBaseCreated(store, exists);
  }, [store, overview, exists]);

  // After an upload the service lists its task with a delay.
  const { expectTask, refresh } = taskRunner;
  const [readSpace, readSites] = [readings.space.retry, readings.sites.retry];
  const lastRefreshKey = useRef(refreshKey);
  useEffect(() => {
    if (lastRefreshKey.current === refreshKey) return;
    lastRefreshKey.current = refreshKey;
    expectTask();
    void refresh();
    void readSpace();
    void readSites();
  }, [refreshKey, expectTask, refresh, readSpace, readSites]);

  if (view === 'files') return <FilesFrame lastQuery={fileQuery} onQueryChange={setFileQuery} />;
  if (readings.overview.state === 'signedOut') return <GuestNotice text="登录后查看你的企业档案" />;
  if (!overview)
    return failure ? (
      <div className={styles.frame}>
        <LoadFailure fills text="企业档案读取失败" onRetry={retry} />
      </div>
    ) : (
      <LoadingPage />
    );
  const page = { ...props, overview, readings, taskRunner, supplement, onSupplementChange };
  return exists ? (
    <MainFrame {...page} />
  ) : (
    <FirstBuild
      {...page}
      attempt={attempt}
      onAttempt={setAttempt}
      isMounted={isMounted}
      onFailedAfterLeaving={failedAttempt.save}
    />
  );
}
