import { useCallback, useEffect, useRef, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { showGlobalToast, useIsPhone } from '@/design/theme';
import { taskFailure } from '../build-records/task-texts';
import { KbNoticeStrip } from '../kit';
import { hostOf } from '../kit/text-formats';
import { KbOverviewPage } from '../overview/KbOverviewPage';
import { EditPanel } from '../shared-parts';
import { formatProgressBytes } from '../upload/selection';
import { knowledgeBaseViewFromPath, type KbRoute, type KbView } from '../view/address';
import { DEFAULT_DELIVERABLE_SLUG } from '../view/entries';
import { currentBrowserRoute, openKb, useKbRoute } from '../view/navigate';
import { firstKnowledgeBasePagePath } from '../view/tree';
import { Dialogs, type DialogName } from './Dialogs';
import type { KbPageProps } from './page-props';
import styles from './product.module.css';
import { ProblemStrip } from './ProblemStrip';
import { ProgressDrawer } from './ProgressDrawer';
import { rebuildBlocked } from './rebuild-rules';
import { TextViews } from './TextViews';
import { TopBar } from './TopBar';
import { NO_SPACE } from './use-create';
import { useEditing } from './use-editing';
import { useRecheck } from './use-recheck';
import { useRename } from './use-rename';
import { writtenDocuments } from './written-documents';

const openPage = (pagePath: string) => openKb({ view: 'wiki', pagePath });
const openDeliverable = (deliverableSlug: string) => openKb({ view: 'deliverables', deliverableSlug });
const open = (view: KbView) => openKb({ view });

/** An opening names its page; without one the first is put in, but on a phone, where no sidebar lists the others. */
function useFirstPage({ view, pagePath, deliverableSlug }: KbRoute, first: string | null): void {
  const entered = useRef<KbView>(undefined);
  const isPhone = useIsPhone();
  useEffect(() => {
    // Whoever is leaving must not be brought back: the next screen's address is there before the screen.
    if (!knowledgeBaseViewFromPath(currentBrowserRoute())) return;
    const isNew = entered.current !== view;
    entered.current = view;
    if (view === 'wiki' && !pagePath && first && !isPhone) openKb({ view, pagePath: first }, 'replace');
    // Whoever closes a document sees the list of them.
    if (isNew && view === 'deliverables' && !deliverableSlug)
      openKb({ view, deliverableSlug: DEFAULT_DELIVERABLE_SLUG }, 'replace');
  }, [view, pagePath, deliverableSlug, first, isPhone]);
}

/** Coming back to the overview one sees how things stand now. */
function useFreshOverview(view: KbView, read: () => unknown): void {
  const before = useRef(view);
  useEffect(() => {
    if (view === 'overview' && before.current !== view) read();
    before.current = view;
  }, [view, read]);
}

/** The knowledge base with its views, its progress and its dialogs. */
export function MainFrame(props: KbPageProps) {
  const { overview, readings, work, onboardingUpload } = props;
  const route = useKbRoute();
  const { view } = route;
  useFirstPage(route, firstKnowledgeBasePagePath(overview.nav));
  const [pageTitle, setPageTitle] = useState('');
  const [dialog, setDialog] = useState<DialogName | null>(null);
  // They belong to the overview, which may be left while one is sending.
  if (dialog && view !== 'overview') setDialog(null);
  const editing = useEditing(route, overview);
  const [refreshToken, setRefreshToken] = useState(0);
  /** Each search begins with a fresh view. */
  const [searches, setSearches] = useState(0);
  const scrollRef = useRef<HTMLDivElement>(null);
  const recheck = useRecheck(work);
  const rename = useRename(work);

  const { isRunning, isSending, isProgressOpen, setIsProgressOpen } = work;
  // A build that has ended may have rewritten what is being read.
  const [wasRunning, setWasRunning] = useState(isRunning);
  if (wasRunning !== isRunning) {
    setWasRunning(isRunning);
    if (!isRunning) setRefreshToken((now) => now + 1);
  }
  const { progress } = onboardingUpload ?? {};
  const task =
    work.task && isSending && progress
      ? {
          ...work.task,
          message: `正在上传 ${formatProgressBytes(progress.loaded)} / ${formatProgressBytes(progress.total)}`,
        }
      : work.task;
  const lastFailure = task && taskFailure(task, !overview.stats?.lastBuildAt);
  const company = overview.binding?.displayName || overview.kb?.title || '你的企业';
  const writesDisabled = readings.space.data?.exhausted === true;
  const { failure } = readings.overview;
  const { retry: readRebuilds } = readings.rebuilds;
  const { refresh } = work;
  useFreshOverview(
    view,
    useCallback(() => {
      void refresh();
      void readRebuilds();
    }, [refresh, readRebuilds]),
  );

  return (
    <section className={styles.frame} aria-label="企业档案">
      <TopBar
        view={view}
        pageTitle={pageTitle}
        task={isRunning ? task : null}
        onNavigate={open}
        onSearch={(searchQuery) => {
          setSearches((now) => now + 1);
          openKb({ view: 'search', searchQuery });
        }}
        onToggleProgress={() => setIsProgressOpen(!isProgressOpen)}
        onEdit={editing.toggle}
        editEntry={editing.entry}
      />
      <div className={styles.middle}>
        <div ref={scrollRef} id="main-scroll" className={styles.scroller}>
          <div className={styles.column}>
            {failure ? (
              <ProblemStrip
                text={toUserMessage(failure, { fallback: '企业档案读取失败' }).message}
                retry={readings.overview.retry}
              />
            ) : null}
            {view === 'overview' && writesDisabled ? <KbNoticeStrip text={NO_SPACE} /> : null}
            {view === 'overview' && lastFailure ? <KbNoticeStrip text={lastFailure} /> : null}
            {view === 'overview' ? (
              <KbOverviewPage
                overview={overview}
                host={hostOf(overview.binding?.websiteUrl)}
                displayName={company}
                readyDeliverables={writtenDocuments(overview)}
                running={isRunning}
                task={task}
                busy={isSending}
                writesDisabled={writesDisabled}
                onNavigate={open}
                onOpenPage={openPage}
                onOpenDeliverable={openDeliverable}
                onSupplement={() => setDialog('supplement')}
                onRebuild={() => {
                  void readRebuilds();
                  setDialog('rebuild');
                }}
                rebuildBlocked={rebuildBlocked(readings.rebuilds.data)}
                onOpenProgress={() => setIsProgressOpen(true)}
                {...recheck}
                onRenameDisplayName={rename}
              />
            ) : (
              <TextViews
                key={searches}
                {...{ overview, route, company, scrollRef, refreshToken }}
                onOpenPage={openPage}
                onOpenDeliverable={openDeliverable}
                onTitleChange={setPageTitle}
              />
            )}
          </div>
        </div>
        {editing.panel ? (
          <EditPanel
            {...editing.panel}
            page={{
              article: () => document.getElementById('article-body'),
              scroller: () => scrollRef.current,
              refresh: () => {
                setRefreshToken((now) => now + 1);
                work.expect();
                void work.refresh();
              },
            }}
            overview={overview}
            onToast={(text) => showGlobalToast(text, 'info')}
            writesDisabled={writesDisabled}
            readOnly={false}
          />
        ) : null}
      </div>
      <ProgressDrawer
        visible={isRunning && isProgressOpen && dialog === null}
        onClose={() => setIsProgressOpen(false)}
        task={task}
        overview={overview}
        onOpenPages={() => {
          setIsProgressOpen(false);
          open('wiki');
        }}
      />
      <Dialogs {...props} task={task} dialog={dialog} onDialog={setDialog} writesDisabled={writesDisabled} />
    </section>
  );
}
