import { randomBase36 } from '@/core/random-id';
import type { FailedResult } from '@/core/http';
import { isAnswerLost } from '@/core/http/lost-answer';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { cancelBackgroundCheckTask, confirmBackgroundCheckTask, createBackgroundCheckTask } from '../api';
import { isActiveRecord } from '../rules/active';
import { parseCompanyList } from '../rules/lines';
import { formatQueueFullError, mustWaitForRoom, parseQueueCapacityDetails } from '../rules/queue';
import { chooseNextRows } from '../sheet/rows';
import type { BackgroundCheckCompanyInput, BackgroundCheckTask, NewBackgroundCheckTask } from '../types';
import { readBegun, readSubmittedRows } from './begun-elsewhere';
import { canBeSubmitted } from './intake';
import { isFresh, readHandedIn, writeHandedIn, type HandedIn } from './handed-in';
import type { Confirmation, Part, Submission } from './types';

export const CARDS_WAIT = '名片已识别，等你确认后开始背调';

type Companies = readonly BackgroundCheckCompanyInput[];

/** What makes two submissions the same. */
const toKnown = ({ source, uploadId, companies, isAgain }: Confirmation) => [
  source,
  uploadId,
  companies,
  isAgain,
];

/** A queue without room tells its figures; anything else speaks for itself. */
function tellRefusal(answer: FailedResult, fallback: string): void {
  const details = (answer.data as { details?: unknown } | undefined)?.details;
  if (parseQueueCapacityDetails(details)) showGlobalToast(formatQueueFullError(details), 'error');
  else showGlobalErrorNotice(answer, { fallback });
}

/** Outlives the page and the window: whoever comes back after a lost answer and hands the same in again is not charged again. */
let handedIn: HandedIn | null = null;

/** What was asked about is handed in once, or called off. */
export function createSubmission({ get, set, around, isShown }: Part): Submission {
  const toWork = (about: unknown) => JSON.stringify([around.userId(), about]);

  /** The next rows of a table after a batch of it was submitted. Gives how many are left. */
  const takeNextBatch = (submitted: Companies): number => {
    const { sheet, queue, choices, clearSheet } = get();
    if (!sheet) return 0;
    const { [sheet.upload.upload_id]: _, ...others } = choices;
    set({ choices: others });
    const done = submitted.flatMap(({ source_row: row }) => row ?? []);
    const rows = sheet.rows.filter(({ row_no }) => !done.includes(row_no));
    const left = canBeSubmitted({ rows });
    if (!rows.length) {
      clearSheet();
      return 0;
    }
    const limit = Math.min(sheet.upload.submit_limit ?? Infinity, queue?.remaining_companies ?? Infinity);
    set({ sheet: { ...sheet, rows, selected: chooseNextRows(rows, done, limit) } });
    showGlobalToast(`本批已提交，剩余 ${left} 家可继续提交`, 'success');
    return left;
  };

  /** Back to the list, with the new task on top and its conversation beside it. */
  const showTask = async ({ task }: BackgroundCheckTask, companies: Companies, isQuiet: boolean) => {
    emitCrossPlatformEvent('credit_done', {});
    get().switchView('home');
    set({ page: 1 });
    const [{ data }] = await Promise.all([get().loadRecords(), get().loadQueue()]);
    const records = (data as { items?: [] } | undefined)?.items ?? [];
    if (isShown()) get().openTaskChat(task, companies, records, { quiet: isQuiet });
  };

  const createConfirmedTask = async (confirmation: Confirmation) => {
    const { source, companies, uploadId, isAgain } = confirmation;
    // The note was typed for the files beside it.
    const note = uploadId ? get().note.trim() : '';
    const task: NewBackgroundCheckTask = {
      client_token: get().tokenFor(toKnown(confirmation)),
      source,
      confirmed: true,
      companies: [...companies],
      ...(uploadId && { upload_id: uploadId }),
      ...(note && { extra_note: note }),
    };
    const first = await createBackgroundCheckTask(task);
    // By its token the service knows what it has begun already.
    const answer = isAnswerLost(first) ? await createBackgroundCheckTask(task) : first;
    if (answer.error !== undefined) return answer;
    get().forgetToken();
    set({ confirmation: null });
    const left = uploadId ? takeNextBatch(companies) : 0;
    if (uploadId) {
      set({ note: '' });
      void get().loadRecentUploads();
    }
    if (source === 'info' && !isAgain) set({ text: '' });
    around.prospects.getState().clearSelectedCompanies();
    await showTask(answer.data, companies, left > 0);
    return answer;
  };

  const confirmCardRecognition = async ({ companies, taskId = 0, isOfImages }: Confirmation) => {
    const answer = await confirmBackgroundCheckTask(taskId, [...companies]);
    if (answer.error !== undefined) return answer;
    set({ confirmation: null });
    if (isOfImages) {
      get().clearCardImages();
      set({ note: '' });
    }
    await showTask(answer.data, companies, false);
    return answer;
  };

  /** The question may have stood open while a phone handed in the same. One that was sent from here is known by its token. */
  const isTaken = async (confirmation: Confirmation): Promise<boolean> => {
    const { source, companies, uploadId } = confirmation;
    if (handedIn?.work === toWork(toKnown(confirmation))) return false;
    if (source === 'prospect') {
      const ids = companies.flatMap(({ prospect_company_basic_id: id }) => id ?? []);
      return (await readBegun(around.prospects, ids)).size > 0;
    }
    if (source !== 'sheet' || uploadId === undefined) return false;
    const submitted = await readSubmittedRows(uploadId);
    return companies.some(({ source_row: row }) => row !== undefined && submitted.has(row));
  };

  return {
    confirmation: null,
    confirmSubmitting: false,

    tokenFor(about) {
      const work = toWork(about);
      handedIn ??= readHandedIn();
      const known = handedIn?.work === work && isFresh(handedIn) ? handedIn.token : null;
      handedIn = { work, token: known ?? `bg-${Date.now()}-${randomBase36(8)}`, at: Date.now() };
      writeHandedIn(handedIn);
      return handedIn.token;
    },
    forgetToken() {
      handedIn = null;
      writeHandedIn(null);
    },
    settleHandedIn() {
      const { confirmation, records, text } = get();
      if (confirmation || !text.trim()) return;
      handedIn ??= readHandedIn();
      const companies = parseCompanyList(text);
      if (handedIn?.work !== toWork(toKnown({ source: 'info', companies }))) return;
      const active = new Set(records?.filter(isActiveRecord).map(({ company_name: name }) => name));
      if (!companies.every(({ company_name: name }) => active.has(name))) return;
      get().forgetToken();
      set({ text: '' });
    },

    async confirm() {
      const { confirmation, confirmSubmitting, reload } = get();
      if (!confirmation || confirmSubmitting) return;
      set({ confirmSubmitting: true });
      const isCard = confirmation.taskId !== undefined;
      if (!isCard && (await isTaken(confirmation))) {
        set({ confirmation: null, confirmSubmitting: false });
        // It finds those that are left, and says so.
        return confirmation.source === 'prospect' ? get().startProspectChecks() : get().startSheetChecks();
      }
      const answer = await (isCard ? confirmCardRecognition : createConfirmedTask)(confirmation);
      set({ confirmSubmitting: false });
      if (answer.error === undefined) return;
      tellRefusal(answer, isCard ? '确认名片识别结果失败' : '创建背调任务失败');
      // Perhaps only the answer was lost, and the work has begun.
      emitCrossPlatformEvent('credit_done', {});
      void reload();
    },
    async cancelConfirmation() {
      const { confirmation, confirmSubmitting, queue, clearCardImages, reload } = get();
      if (!confirmation || confirmSubmitting) return;
      set({ confirmation: null });
      // After a lost answer their checks may have begun: one more company beside them would have all paid for again.
      if (confirmation.taskId === undefined) return get().settleHandedIn();
      if (confirmation.isOfImages) clearCardImages();
      // Nobody could say yes: the cards wait among the records until there is room.
      if (mustWaitForRoom(confirmation.companies.length, queue)) {
        if (confirmation.isOfImages) set({ note: '' });
        showGlobalToast(CARDS_WAIT, 'info');
        return reload();
      }
      const answer = await cancelBackgroundCheckTask(confirmation.taskId);
      if (answer.error !== undefined)
        showGlobalErrorNotice(answer, { fallback: '取消失败，请稍后到背调记录中处理' });
      await reload();
    },
  };
}
