import { useEffect, useRef, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { Loaded, Page } from '@/design/screen';
import { showGlobalToast } from '@/design/theme';
import type { KbOverview } from '../api/records';
import { isKbCreated, isKbTaskInProgress } from '../api/task-state';
import { OnboardingView } from '../onboarding/OnboardingView';
import { KbOverviewPage } from '../overview/KbOverviewPage';
import { KbDeliverablesPage } from '../readers/KbDeliverablesPage';
import { KbWikiPage } from '../readers/KbWikiPage';
import { KbSearchPage } from '../search/KbSearchPage';
import { BuildsView, FilesView } from '../slots';
import { useKnowledgeBaseStore } from '../store';
import { useKbOverview } from '../use-kb-overview';
import { setKnowledgeBaseCreated, setKnowledgeBaseNav } from '../view/directory';
import { DEFAULT_DELIVERABLE_SLUG, KNOWLEDGE_BASE_ENTRY_META } from '../view/entries';
import { openKb, useKbRoute } from '../view/navigate';
import { firstKnowledgeBasePagePath } from '../view/tree';
import type { KnowledgeBaseProductPageProps } from './props';

const openPage = (pagePath: string) => openKb({ view: 'wiki', pagePath });
const openDeliverable = (deliverableSlug: string) => openKb({ view: 'deliverables', deliverableSlug });
const tell = (text: string) => showGlobalToast(text, 'info');
const nothing = () => undefined;

/** Decides what somebody sees of the knowledge base. */
export function KnowledgeBaseProductPage({ onOpenRoute }: KnowledgeBaseProductPageProps) {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isStarting = useAuthContext((state) => state.loading);
  const directory = useKnowledgeBaseStore();
  const reading = useKbOverview();
  const { view } = useKbRoute();
  const overview = reading.data;
  useEffect(() => {
    if (!overview) return;
    setKnowledgeBaseNav(directory, overview.nav);
    setKnowledgeBaseCreated(directory, isKbCreated(overview));
  }, [directory, overview]);

  const onboarding = (
    <OnboardingView
      busy={false}
      error={null}
      onSubmit={nothing}
      guestPreview={!isSignedIn}
      {...{ onOpenRoute }}
    />
  );
  if (!isSignedIn) return isStarting ? null : onboarding;
  if (view === 'files')
    return <FilesView onToast={tell} headerQuery="" headerSearchToken={0} onUsageChange={nothing} />;
  return (
    <Loaded reading={reading} name="企业档案">
      {(known) => (isKbCreated(known) ? <Views overview={known} onRefresh={reading.retry} /> : onboarding)}
    </Loaded>
  );
}

function Views({ overview, onRefresh }: { overview: KbOverview; onRefresh: () => unknown }) {
  const { view, pagePath, deliverableSlug, searchQuery } = useKbRoute();
  const [title, setTitle] = useState('');
  const scrollRef = useRef<HTMLElement>(null);
  const { nav, deliverables, latestTask, binding, kb } = overview;
  const company = binding?.displayName || kb?.title || '你的企业';

  // An opening names its page; without one the first is put in.
  const firstPage = firstKnowledgeBasePagePath(nav);
  useEffect(() => {
    if (view === 'wiki' && !pagePath && firstPage) openKb({ view, pagePath: firstPage }, 'replace');
    if (view === 'deliverables' && !deliverableSlug)
      openKb({ view, deliverableSlug: DEFAULT_DELIVERABLE_SLUG }, 'replace');
  }, [view, pagePath, deliverableSlug, firstPage]);

  const reader = { scrollRef, onOpenPage: openPage, onOpenDeliverable: openDeliverable };
  const label = KNOWLEDGE_BASE_ENTRY_META[view].label;
  return (
    <Page title={view === 'wiki' && title ? title : label} ref={scrollRef}>
      {view === 'overview' ? (
        <KbOverviewPage
          overview={overview}
          host={null}
          displayName={company}
          readyDeliverables={deliverables?.length ?? 0}
          running={isKbTaskInProgress(latestTask?.status)}
          task={latestTask ?? null}
          busy={false}
          writesDisabled={false}
          onNavigate={(next) => openKb({ view: next })}
          onOpenPage={openPage}
          onOpenDeliverable={openDeliverable}
          onSupplement={nothing}
          onOpenProgress={nothing}
          onRefresh={onRefresh}
        />
      ) : null}
      {view === 'wiki' ? (
        <KbWikiPage
          {...reader}
          nav={nav ?? []}
          pagePath={pagePath}
          statsSources={0}
          onTitleChange={setTitle}
        />
      ) : null}
      {view === 'deliverables' ? (
        <KbDeliverablesPage
          {...reader}
          items={deliverables ?? []}
          slug={deliverableSlug}
          company={company}
          onBack={nothing}
        />
      ) : null}
      {view === 'builds' ? <BuildsView onOpenPage={openPage} onOpenDeliverable={openDeliverable} /> : null}
      {view === 'search' ? (
        <KbSearchPage
          query={searchQuery ?? ''}
          onChangeQuery={(query) => openKb({ view, searchQuery: query }, 'replace')}
          onOpenPage={openPage}
          onOpenDeliverable={(path) => openDeliverable(path.replace(/^\/deliverables\/|\.md$/g, ''))}
          onError={nothing}
        />
      ) : null}
    </Page>
  );
}
