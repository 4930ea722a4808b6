import { useEffect, useRef, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { openLoginGate } from '@/routing/login-gate';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { useStillOpen } from '@/platform/use-still-open';
import { clearKnowledgeBaseOwnerScope } from '../api/owner-scope';
import { isKbCreated } from '../api/task-state';
import { OnboardingView } from '../onboarding/OnboardingView';
import { useKnowledgeBaseStore } from '../store';
import { setKnowledgeBaseCreated, setKnowledgeBaseNav } from '../view/directory';
import { useKbRoute } from '../view/navigate';
import { FilesFrame } from './FilesFrame';
import { FirstBuild } from './FirstBuild';
import { useRefusedAttempt } from './first-attempt';
import { MainFrame } from './MainFrame';
import styles from './product.module.css';
import type { KnowledgeBaseProductPageProps } from './props';
import { SUPPLEMENT_START } from './SupplementDialog';
import { useProductReadings } from './use-product-readings';
import { useNoopNotice } from './use-noop-notice';
import { useWork } from './use-work';

const signIn = () => openLoginGate({ redirectTo: NAVIGATION_ROUTES.KNOWLEDGE_BASE });
const nothing = () => undefined;

/** Decides what somebody sees of the knowledge base. */
export function KnowledgeBaseProductPage(props: KnowledgeBaseProductPageProps) {
  // Whose session was lost has the page back as it is, after signing in over it.
  const isSignedIn = useAuthContext((state) => state.authData !== null);
  const isStarting = useAuthContext((state) => state.loading);
  // This page works on the user's own knowledge base, whatever was looked at before.
  useState(clearKnowledgeBaseOwnerScope);
  if (isSignedIn) return <OwnPage {...props} />;
  if (isStarting) return <Starting />;
  const { onOpenRoute = nothing } = props;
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

const Starting = () => <LoadingComponent isModal={false} displayText="正在读取企业档案…" />;

function OwnPage(props: KnowledgeBaseProductPageProps) {
  const { refreshKey = 0 } = props;
  const directory = useKnowledgeBaseStore();
  const { view } = useKbRoute();
  const readings = useProductReadings();
  const work = useWork(readings);
  const { data: overview, failure, retry } = readings.overview;
  const isHere = useStillOpen();
  const refused = useRefusedAttempt(directory);
  const [attempt, setAttempt] = useState(refused.before ?? null);
  const [fileQuery, setFileQuery] = useState('');
  const [supplement, onSupplementChange] = useState(SUPPLEMENT_START);
  useNoopNotice(work);

  // One that is just being built can be looked around in.
  const isThere = overview ? isKbCreated(overview) || work.isRunning : null;
  useEffect(() => {
    if (!overview || isThere === null) return;
    setKnowledgeBaseNav(directory, overview.nav);
    setKnowledgeBaseCreated(directory, isThere);
  }, [directory, overview, isThere]);

  // Something was uploaded: the service lists its task in a moment.
  const { expect, refresh } = work;
  const [readSpace, readSites] = [readings.space.retry, readings.sites.retry];
  const seen = useRef(refreshKey);
  useEffect(() => {
    if (seen.current === refreshKey) return;
    seen.current = refreshKey;
    expect();
    void refresh();
    void readSpace();
    void readSites();
  }, [refreshKey, expect, refresh, readSpace, readSites]);

  if (view === 'files') return <FilesFrame lastQuery={fileQuery} onQueryChange={setFileQuery} />;
  if (!overview)
    return failure ? (
      <div className={styles.frame}>
        <LoadFailure fills text="企业档案读取失败" onRetry={retry} />
      </div>
    ) : (
      <Starting />
    );
  const page = { ...props, overview, readings, work, supplement, onSupplementChange };
  return isThere ? (
    <MainFrame {...page} />
  ) : (
    <FirstBuild
      {...page}
      attempt={attempt}
      onAttempt={setAttempt}
      isHere={isHere}
      onRefusedElsewhere={refused.leave}
    />
  );
}
