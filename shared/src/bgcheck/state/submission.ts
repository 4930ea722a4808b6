import type { FailedResult } from '@/core/http';
import { isSafeToRetry } from '@/core/http/read-before-action';
import { FOREVER_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { cancelBackgroundCheckTask, confirmBackgroundCheckTask, createCheckToken } from '../api';
import { CHECKED_SINCE } from '../records/checked-since';
import { readCompanyList, removeCompanies } from '../rules/company-list';
import { formatQueueFullError, maxRowsPerTask, fitsLater, parseQueueCapacityDetails } from '../rules/queue';
import { chooseNextRows, countSubmittable } from '../sheet/rows';
import type { BackgroundCheckCompanyInput, BackgroundCheckTask } from '../types';
import { announceStarted } from './announce-started';
import { ALREADY_SUBMITTED } from './check-requests';
import { namesOf, prepareChecks, sendPart } from './send-checks';
import { readStartedSubmissions } from './started-elsewhere';
import type { CardCompanies, NewChecks, SliceContext, Submission } from './types';

export const CARDS_AWAIT_CONFIRMATION = '名片已识别，等你确认后开始背调';

type Companies = readonly BackgroundCheckCompanyInput[];

/** Shows why a submission failed, with the numbers of the queue if it is full. */
function showFailure(response: FailedResult, fallback: string): void {
  const details = (response.data as { details?: unknown } | undefined)?.details;
  if (parseQueueCapacityDetails(details)) showGlobalToast(formatQueueFullError(details), 'error');
  else showGlobalErrorNotice(response, { fallback });
}

/** Whether a text contains all of these companies. */
function isTypedIn(text: string, companies: Companies): boolean {
  const list = readCompanyList(text);
  const typed = namesOf([...list.companies, ...list.likelyHeadings]);
  return namesOf(companies).every((name) => typed.includes(name));
}

/** Submits the confirmed checks once, or cancels them. */
export function createSubmission({ get, set, dependencies, isMounted }: SliceContext): Submission {
  /** The scope of the user's unanswered submissions, whose items are the names of companies. */
  const scope = () => `checks ${dependencies.userId()}`;

  /** Removes the submitted rows from the table and selects the next ones. Returns how many are left to submit. */
  const selectNextBatch = (submitted: Companies): number => {
    const { sheet, queue, sheetEdits, clearSheet } = get();
    if (!sheet) return 0;
    const id = sheet.upload.upload_id;
    // Forgets the stored selection, which was submitted. Edits to other rows stay.
    const { chosen: _, ...edits } = sheetEdits[id] ?? {};
    set({ sheetEdits: { ...sheetEdits, [id]: edits } });
    const submittedRows = submitted.flatMap(({ source_row: row }) => row ?? []);
    const rows = sheet.rows.filter(({ row_no }) => !submittedRows.includes(row_no));
    if (!rows.length) {
      clearSheet();
      return 0;
    }
    const remaining = countSubmittable(rows);
    const limit = Math.min(maxRowsPerTask(sheet.upload, queue), queue?.remaining_companies ?? Infinity);
    set({ sheet: { ...sheet, rows, selected: chooseNextRows(rows, submittedRows, limit) } });
    showGlobalToast(`本批已提交，剩余 ${remaining} 家可继续提交`, 'success');
    return remaining;
  };

  /** Returns to the first page of records, and opens the chat of the new task. */
  const showTask = async ({ task }: BackgroundCheckTask, companies: Companies, isQuiet: boolean) => {
    emitCrossPlatformEvent('credit_done', {});
    get().switchView('home');
    set({ page: 1 });
    const [loaded] = await Promise.all([get().loadRecords(), get().loadQueue()]);
    const records = loaded.error === undefined ? loaded.data.items : [];
    if (isMounted()) get().openTaskChat(task, companies, records, isQuiet);
  };

  /** Opens the confirmation for the remaining companies after some were submitted elsewhere. */
  const confirmRemaining = ({ kind }: NewChecks) => {
    if (kind === 'repeated') return showGlobalToast(CHECKED_SINCE, 'info');
    if (kind === 'sheet') return get().startSheetChecks();
    // The submitted companies were deselected.
    const hasSelection = dependencies.prospects.getState().selectedCompanyIds.length > 0;
    if (kind === 'prospects' && hasSelection) return get().startProspectChecks();
    return showGlobalToast(ALREADY_SUBMITTED, 'warning');
  };

  /** Prepares the next submission from the same source, and shows the task of this one. */
  const finishSubmission = async (checks: NewChecks, task: BackgroundCheckTask) => {
    let remaining = 0;
    if (checks.kind === 'sheet') {
      remaining = selectNextBatch(checks.companies);
      // The note also applies to the next batches of the table.
      if (!remaining) set({ note: '' });
      void get().loadRecentUploads();
    }
    if (isMounted()) dependencies.prospects.getState().clearSelectedCompanies();
    await showTask(task, checks.companies, remaining > 0);
  };

  /** Returns the error if the checks could not be submitted. */
  const createConfirmedTask = async (checks: NewChecks): Promise<FailedResult | undefined> => {
    // One part for each earlier submission without a response, which keeps its token, and one for the other companies.
    // Begins before any wait, so that another window which submits the same companies meanwhile uses the same tokens.
    const parts = unansweredRequests.begin(scope(), namesOf(checks.companies), {
      token: createCheckToken(),
      ms: FOREVER_MS,
    });
    const prepared = await prepareChecks(checks, parts, dependencies.prospects);
    if (prepared.error !== undefined) return prepared;
    const areSomeStartedElsewhere = !prepared.data;
    if (areSomeStartedElsewhere) {
      set({ confirmation: null });
      void confirmRemaining(checks);
      return undefined;
    }
    let rest = checks;
    let task: BackgroundCheckTask | undefined;
    for (const part of parts) {
      const response = await sendPart(checks, part, get().note);
      if (response.error !== undefined) return response;
      const { task: created, started } = response.data;
      task = created;
      rest = { ...rest, companies: rest.companies.filter((company) => !started.includes(company)) };
      // After a failure, only the rest can be confirmed again.
      set({ confirmation: rest.companies.length ? rest : null });
    }
    // A task that another window has created with the same token can lack companies. They stay in the confirmation.
    if (rest.companies.length) showGlobalToast(ALREADY_SUBMITTED, 'warning');
    else if (task) await finishSubmission(checks, task);
    return undefined;
  };

  /** Removes the images that were read. Others may have been added while these were uploaded. */
  const removeImages = (images: CardCompanies['images']) => {
    for (const { uri } of images) get().removeCardImage(uri);
  };
  const confirmCardRecognition = async ({
    companies,
    taskId,
    images,
  }: CardCompanies): Promise<FailedResult | undefined> => {
    const response = await confirmBackgroundCheckTask(taskId, [...companies]);
    if (response.error !== undefined) return response;
    set({ confirmation: null });
    removeImages(images);
    if (images.length) set({ note: '' });
    await showTask(response.data, companies, false);
    return undefined;
  };

  const cancelTask = async (taskId: number): Promise<void> => {
    const response = await cancelBackgroundCheckTask(taskId);
    if (response.error !== undefined)
      showGlobalErrorNotice(response, {
        fallback: '取消失败，请稍后到背调记录中处理',
        onRetry: () => cancelTask(taskId),
      });
    await get().reload();
  };

  const cancelCardRecognition = async ({ companies, taskId, images }: CardCompanies): Promise<void> => {
    const { queue, reload } = get();
    removeImages(images);
    // The queue was too full to confirm, so the cards stay in the records until there is capacity.
    if (fitsLater(companies.length, queue)) {
      if (images.length) set({ note: '' });
      showGlobalToast(CARDS_AWAIT_CONFIRMATION, 'info');
      return reload();
    }
    await cancelTask(taskId);
  };

  return {
    confirmation: null,
    confirmSubmitting: false,

    removeStarted(names) {
      const { text, confirmation, confirmSubmitting, reload } = get();
      const isStarted = ({ company_name: name }: BackgroundCheckCompanyInput) => names.has(name);
      const rest = removeCompanies(text, isStarted);
      if (rest === text) return;
      set({ text: rest });
      // `confirm` updates the confirmation and the records itself.
      if (confirmSubmitting) return;
      // Confirming them here would charge them again.
      if (confirmation?.kind === 'typed' && confirmation.companies.some(isStarted)) {
        set({ confirmation: null });
        showGlobalToast(ALREADY_SUBMITTED, 'warning');
      }
      void reload();
    },
    async findStarted() {
      if (get().confirmation) return;
      const started = await readStartedSubmissions(scope());
      if (started.error !== undefined || !started.data.length) return;
      // Without its stored token, a company in a confirmation opened meanwhile would be charged again.
      if (get().confirmation) return;
      unansweredRequests.forget(...started.data.map(({ token }) => token));
      announceStarted(started.data.flatMap(({ items }) => items));
    },

    async confirm() {
      const { confirmation, confirmSubmitting, reload } = get();
      if (!confirmation || confirmSubmitting) return;
      set({ confirmSubmitting: true });
      const isCard = confirmation.kind === 'cards';
      const failure = await (isCard
        ? confirmCardRecognition(confirmation)
        : createConfirmedTask(confirmation));
      set({ confirmSubmitting: false });
      if (!failure) return;
      // Companies that have left the text meanwhile were started elsewhere, and must not be confirmed again.
      const { confirmation: rest, text } = get();
      if (rest?.kind === 'typed' && !isTypedIn(text, rest.companies)) set({ confirmation: null });
      if (isSafeToRetry(failure)) {
        const onRetry = () => (get().confirmation === confirmation ? get().confirm() : undefined);
        return showGlobalErrorNotice(failure, { onRetry });
      }
      showFailure(failure, isCard ? '确认名片识别结果失败' : '创建背调任务失败');
      // Only the response may have been lost, so credit and records are refreshed.
      emitCrossPlatformEvent('credit_done', {});
      void reload();
    },
    async cancelConfirmation() {
      const { confirmation } = get();
      if (!confirmation) return;
      set({ confirmation: null });
      if (confirmation.kind === 'cards') return cancelCardRecognition(confirmation);
      // After a lost response the checks may have started. The typed text must not submit and charge them again.
      await get().findStarted();
    },
  };
}
