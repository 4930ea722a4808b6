import { useCallback, useEffect, useRef, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { loadedData } from '@/core/reading';
import { showGlobalToast, useIsPhone } from '@/design/theme';
import { taskFailure } from '../build-records/task-texts';
import { KbNoticeStrip } from '../kit';
import { hostOf } from '../kit/text-formats';
import { KbOverviewPage } from '../overview/KbOverviewPage';
import { EditPanel } from '../shared-parts';
import { formatProgressBytes } from '../upload/selection';
import { knowledgeBaseViewFromPath, type KbRoute, type KbView } from '../view/address';
import { countDeliverables, DEFAULT_DELIVERABLE_SLUG } from '../view/entries';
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
import { NO_SPACE } from './use-build-from-sites';
import { useEditing } from './use-editing';
import { useRecheck } from './use-recheck';
import { useRename } from './use-rename';

const openPage = (pagePath: string) => openKb({ view: 'wiki', pagePath });
const openDeliverable = (deliverableSlug: string) => openKb({ view: 'deliverables', deliverableSlug });
const open = (view: KbView) => openKb({ view });

/**
 * Opens the first page or document when a view is opened without one. On phones the wiki shows its index instead,
 * because there is no sidebar.
 */
function useFirstPage({ view, pagePath, deliverableSlug }: KbRoute, first: string | null): void {
  const lastView = useRef<KbView>(undefined);
  const isPhone = useIsPhone();
  useEffect(() => {
    // The address changes before the next screen is shown; a redirect would then bring the user back.
    if (!knowledgeBaseViewFromPath(currentBrowserRoute())) return;
    const isEntering = lastView.current !== view;
    lastView.current = view;
    if (view === 'wiki' && !pagePath && first && !isPhone) openKb({ view, pagePath: first }, 'replace');
    // Only on entering the view: closing a document shows the list.
    if (isEntering && view === 'deliverables' && !deliverableSlug)
      openKb({ view, deliverableSlug: DEFAULT_DELIVERABLE_SLUG }, 'replace');
  }, [view, pagePath, deliverableSlug, first, isPhone]);
}

/** Reloads when the user returns to the overview. */
function useReloadOnReturn(view: KbView, reload: () => unknown): void {
  const previousView = useRef(view);
  useEffect(() => {
    if (view === 'overview' && previousView.current !== view) reload();
    previousView.current = view;
  }, [view, reload]);
}

/** The knowledge base: top bar, open view, edit panel, progress and dialogs. */
export function MainFrame(props: KbPageProps) {
  const { overview, readings, taskRunner, onboardingUpload } = props;
  const route = useKbRoute();
  const { view } = route;
  useFirstPage(route, firstKnowledgeBasePagePath(overview.nav));
  const [pageTitle, setPageTitle] = useState('');
  const [dialog, setDialog] = useState<DialogName | null>(null);
  const [excludedSites, onExcludeSites] = useState<string[]>([]);
  // The dialogs belong to the overview, which can be left while one is sending.
  if (dialog && view !== 'overview') setDialog(null);
  const editing = useEditing(route, overview);
  const [refreshToken, setRefreshToken] = useState(0);
  /** Used as a key, so that each search starts with a new view. */
  const [searchCount, setSearchCount] = useState(0);
  const scrollRef = useRef<HTMLDivElement>(null);
  const recheck = useRecheck(taskRunner, readings);
  const rename = useRename(taskRunner);

  const { isRunning, isSending, isProgressOpen, setIsProgressOpen } = taskRunner;
  // A finished build may have changed the open page.
  const [wasRunning, setWasRunning] = useState(isRunning);
  if (wasRunning !== isRunning) {
    setWasRunning(isRunning);
    if (!isRunning) setRefreshToken((current) => current + 1);
  }
  const { progress } = onboardingUpload ?? {};
  const task =
    taskRunner.task && isSending && progress
      ? {
          ...taskRunner.task,
          message: `正在上传 ${formatProgressBytes(progress.loaded)} / ${formatProgressBytes(progress.total)}`,
        }
      : taskRunner.task;
  const lastFailure = task && taskFailure(task, !overview.stats?.lastBuildAt);
  const company = overview.binding?.displayName || overview.kb?.title || '你的企业';
  const writesDisabled = loadedData(readings.space)?.exhausted === true;
  const { failure } = readings.overview;
  const { retry: readRebuilds } = readings.rebuilds;
  const { refresh } = taskRunner;
  useReloadOnReturn(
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
          setSearchCount((current) => current + 1);
          openKb({ view: 'search', searchQuery });
        }}
        onToggleProgress={() => setIsProgressOpen(!isProgressOpen)}
        onEdit={editing.toggle}
        editButtonRef={editing.buttonRef}
      />
      <div className={styles.body}>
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
                readyDeliverables={countDeliverables(overview)}
                running={isRunning}
                task={task}
                busy={isSending}
                writesDisabled={writesDisabled}
                onNavigate={open}
                onOpenPage={openPage}
                onOpenDeliverable={openDeliverable}
                onSupplement={() => {
                  onExcludeSites([]);
                  setDialog('supplement');
                }}
                onRebuild={() => {
                  void readRebuilds();
                  setDialog('rebuild');
                }}
                rebuildBlocked={rebuildBlocked(loadedData(readings.rebuilds))}
                onOpenProgress={() => setIsProgressOpen(true)}
                {...recheck}
                onRenameDisplayName={rename}
              />
            ) : (
              <TextViews
                key={searchCount}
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
                setRefreshToken((current) => current + 1);
                taskRunner.expectTask();
                void taskRunner.refresh();
              },
            }}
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
      <Dialogs
        {...props}
        {...{ task, dialog, excludedSites, onExcludeSites, writesDisabled }}
        onDialog={setDialog}
      />
    </section>
  );
}
