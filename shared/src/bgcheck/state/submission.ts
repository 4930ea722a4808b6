import type { ApiResult, FailedResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import { sendParts, unansweredRequests, type RequestPart } from '@/core/http/unanswered-requests';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { cancelBackgroundCheckTask, confirmBackgroundCheckTask, createBackgroundCheckTask } from '../api';
import { removeCompanies } from '../rules/company-list';
import { formatQueueFullError, maxRowsPerTask, fitsLater, parseQueueCapacityDetails } from '../rules/queue';
import { chooseNextRows } from '../sheet/rows';
import type { BackgroundCheckCompanyInput, BackgroundCheckTask, NewBackgroundCheckTask } from '../types';
import { ALREADY_SUBMITTED } from './check-requests';
import {
  beginChecks,
  readNewestIds,
  readStartedCompanies,
  readStartedProspects,
  readSubmittedRows,
} from './started-elsewhere';
import { countSubmittable } from './intake';
import type { NewChecks, SliceContext, ReadCards, Submission } from './types';

export const CARDS_AWAIT_CONFIRMATION = '名片已识别，等你确认后开始背调';

type Companies = readonly BackgroundCheckCompanyInput[];
const namesOf = (companies: Companies) => companies.map(({ company_name: name }) => name);
const isTyped = ({ source, isAgain }: NewChecks): boolean => source === 'info' && !isAgain;

/** Shows why a submission failed, with the numbers of the queue if it is full. */
function showFailure(response: FailedResult, fallback: string): void {
  const details = (response.data as { details?: unknown } | undefined)?.details;
  if (parseQueueCapacityDetails(details)) showGlobalToast(formatQueueFullError(details), 'error');
  else showGlobalErrorNotice(response, { fallback });
}

/** Submits the confirmed checks once, or cancels them. */
export function createSubmission({ get, set, dependencies, isMounted }: SliceContext): Submission {
  /** The scope of the user's unanswered submissions, whose items are the names of companies. */
  const scope = () => `checks ${dependencies.userId()}`;
  /** Whether all of these companies were submitted before without a response: the service recognizes them. */
  const isRepeated = (companies: Companies): boolean => {
    const submitted = unansweredRequests.of(scope()).flatMap(({ items }) => items);
    return namesOf(companies).every((name) => submitted.includes(name));
  };

  /** Selects the next rows of a table after a batch was submitted. Returns the number of remaining rows. */
  const selectNextBatch = (submitted: Companies): number => {
    const { sheet, queue, choices, clearSheet } = get();
    if (!sheet) return 0;
    const { [sheet.upload.upload_id]: _, ...others } = choices;
    set({ choices: others });
    const submittedRows = submitted.flatMap(({ source_row: row }) => row ?? []);
    const rows = sheet.rows.filter(({ row_no }) => !submittedRows.includes(row_no));
    const remaining = countSubmittable({ rows });
    if (!rows.length) {
      clearSheet();
      return 0;
    }
    const limit = Math.min(maxRowsPerTask(sheet.upload, queue), queue?.remaining_companies ?? Infinity);
    set({ sheet: { ...sheet, rows, selected: chooseNextRows(rows, submittedRows, limit) } });
    showGlobalToast(`本批已提交，剩余 ${remaining} 家可继续提交`, 'success');
    return remaining;
  };

  /** Returns to the list, which starts with the new task, and opens its chat. */
  const showTask = async ({ task }: BackgroundCheckTask, companies: Companies, isQuiet: boolean) => {
    emitCrossPlatformEvent('credit_done', {});
    get().switchView('home');
    set({ page: 1 });
    const [{ data }] = await Promise.all([get().loadRecords(), get().loadQueue()]);
    const records = (data as { items?: [] } | undefined)?.items ?? [];
    if (isMounted()) get().openTaskChat(task, companies, records, { quiet: isQuiet });
  };

  const createConfirmedTask = async (checks: NewChecks) => {
    const { source, companies, uploadId } = checks;
    // The note applies only to uploaded files.
    const note = uploadId ? get().note.trim() : '';
    const newest = isRepeated(companies) ? { data: [], status: 200 } : await readNewestIds();
    if (newest.error !== undefined) return newest;
    const send = async ({ token, items }: RequestPart) => {
      const task: NewBackgroundCheckTask = {
        client_token: token,
        source,
        confirmed: true,
        companies: companies.filter(({ company_name: name }) => items.includes(name)),
        ...(uploadId && { upload_id: uploadId }),
        ...(note && { extra_note: note }),
      };
      const first = await createBackgroundCheckTask(task);
      // Safe to repeat, since the service recognizes the token.
      return isResponseLost(first) ? createBackgroundCheckTask(task) : first;
    };
    const response = await sendParts(beginChecks(scope(), namesOf(companies), newest.data), send);
    if (response.error !== undefined) return response;
    set({ confirmation: null });
    const remaining = uploadId ? selectNextBatch(companies) : 0;
    if (uploadId) {
      set({ note: '' });
      void get().loadRecentUploads();
    }
    if (isTyped(checks)) set({ text: '' });
    dependencies.prospects.getState().clearSelectedCompanies();
    await showTask(response.data.at(-1) as BackgroundCheckTask, companies, remaining > 0);
    return response;
  };

  const confirmCardRecognition = async ({ companies, taskId, isFromUpload }: ReadCards) => {
    const response = await confirmBackgroundCheckTask(taskId, [...companies]);
    if (response.error !== undefined) return response;
    set({ confirmation: null });
    if (isFromUpload) {
      get().clearCardImages();
      set({ note: '' });
    }
    await showTask(response.data, companies, false);
    return response;
  };

  /** Removes companies from the typed text and forgets their submissions, once their checks have started. */
  const removeTyped = (names: ReadonlySet<string>) => {
    if (!names.size) return;
    set(({ text }) => ({ text: removeCompanies(text, ({ company_name: name }) => names.has(name)) }));
    const answered = unansweredRequests
      .of(scope())
      .filter(({ items }) => items.some((name) => names.has(name)));
    unansweredRequests.forget(...answered.map(({ token }) => token));
  };

  /**
   * Whether some of these checks were started elsewhere since the confirmation was opened; if so, removes their companies from
   * the typed text. A retry from this device is recognized by its token instead.
   */
  const isStartedElsewhere = async (checks: NewChecks): Promise<ApiResult<boolean>> => {
    const { companies, uploadId } = checks;
    const notStarted = { data: false, status: 200 };
    if (isRepeated(companies)) return notStarted;
    if (isTyped(checks)) {
      const started = await readStartedCompanies(scope());
      if (started.error !== undefined) return started;
      removeTyped(started.data);
      return { ...started, data: namesOf(companies).some((name) => started.data.has(name)) };
    }
    if (checks.source === 'prospect') {
      const ids = companies.flatMap(({ prospect_company_basic_id: id }) => id ?? []);
      const started = await readStartedProspects(dependencies.prospects, ids);
      return started.error === undefined ? { ...started, data: started.data.size > 0 } : started;
    }
    if (uploadId === undefined) return notStarted;
    const rows = await readSubmittedRows(uploadId);
    if (rows.error !== undefined) return rows;
    return {
      ...rows,
      data: companies.some(({ source_row: row }) => row !== undefined && rows.data.has(row)),
    };
  };

  /** Opens the confirmation for the remaining companies after some were submitted elsewhere. */
  const confirmRemaining = ({ source }: NewChecks) => {
    // The submitted companies were deselected.
    const hasSelection = dependencies.prospects.getState().selectedCompanyIds.length > 0;
    if (source === 'prospect' && hasSelection) return get().startProspectChecks();
    if (source === 'sheet') return get().startSheetChecks();
    return showGlobalToast(ALREADY_SUBMITTED, 'warning');
  };

  const cancelCards = async (taskId: number): Promise<void> => {
    const response = await cancelBackgroundCheckTask(taskId);
    if (response.error !== undefined)
      showGlobalErrorNotice(response, {
        fallback: '取消失败，请稍后到背调记录中处理',
        onRetry: () => cancelCards(taskId),
      });
    await get().reload();
  };

  return {
    confirmation: null,
    confirmSubmitting: false,

    async removeStartedText() {
      if (get().confirmation) return;
      const started = await readStartedCompanies(scope());
      // A confirmation opened meanwhile does its own check.
      if (started.error === undefined && !get().confirmation) removeTyped(started.data);
    },

    async confirm() {
      const { confirmation, confirmSubmitting, reload } = get();
      if (!confirmation || confirmSubmitting) return;
      set({ confirmSubmitting: true });
      const isCard = confirmation.source === 'card';
      if (!isCard) {
        const check = await isStartedElsewhere(confirmation);
        if (check.error !== undefined) {
          set({ confirmSubmitting: false });
          const onRetry = () => (get().confirmation === confirmation ? get().confirm() : undefined);
          return showGlobalErrorNotice(check, { onRetry });
        }
        if (check.data) {
          set({ confirmation: null, confirmSubmitting: false });
          return confirmRemaining(confirmation);
        }
      }
      const response = await (isCard
        ? confirmCardRecognition(confirmation)
        : createConfirmedTask(confirmation));
      set({ confirmSubmitting: false });
      if (response.error === undefined) return;
      showFailure(response, isCard ? '确认名片识别结果失败' : '创建背调任务失败');
      // Only the response may have been lost, so credit and records are refreshed.
      emitCrossPlatformEvent('credit_done', {});
      void reload();
    },
    async cancelConfirmation() {
      const { confirmation, confirmSubmitting, queue, clearCardImages, reload } = get();
      if (!confirmation || confirmSubmitting) return;
      set({ confirmation: null });
      // After a lost response the checks may have started. The typed text must not submit and charge them again.
      if (confirmation.source !== 'card') return get().removeStartedText();
      if (confirmation.isFromUpload) clearCardImages();
      // The queue was too full to confirm, so the cards stay in the records until there is capacity.
      if (fitsLater(confirmation.companies.length, queue)) {
        if (confirmation.isFromUpload) set({ note: '' });
        showGlobalToast(CARDS_AWAIT_CONFIRMATION, 'info');
        return reload();
      }
      await cancelCards(confirmation.taskId);
    },
  };
}
