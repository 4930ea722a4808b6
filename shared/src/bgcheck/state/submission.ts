import type { ApiResult, FailedResult } from '@/core/http';
import { isResponseLost, isOutcomeUnknown } from '@/core/http/lost-response';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { cancelBackgroundCheckTask, confirmBackgroundCheckTask, createBackgroundCheckTask } from '../api';
import { parseCompanyList, removeCompanies } from '../rules/company-list';
import {
  formatQueueFullError,
  mostRowsAtOnce,
  mustWaitForRoom,
  parseQueueCapacityDetails,
} from '../rules/queue';
import { chooseNextRows } from '../sheet/rows';
import type { BackgroundCheckCompanyInput, BackgroundCheckTask, NewBackgroundCheckTask } from '../types';
import { ALREADY_SUBMITTED } from './asking';
import { readBegunProspects, readBegunTyped, readSubmittedRows } from './begun-elsewhere';
import { canBeSubmitted } from './intake';
import { handedIn } from './handed-in';
import type { NewChecks, Part, ReadCards, Submission } from './types';

export const CARDS_WAIT = '名片已识别，等你确认后开始背调';

type Companies = readonly BackgroundCheckCompanyInput[];
const namesOf = (companies: Companies) => companies.map(({ company_name: name }) => name);
const isTyped = ({ source, isAgain }: NewChecks): boolean => source === 'info' && !isAgain;

/** Once their checks have begun, an earlier submission of these companies has nothing more to tell. */
const forgetTyped = (names: readonly string[]) =>
  handedIn.forget(...handedIn.withAnyOf(names).map(({ token }) => token));

/** A queue without room tells its figures; anything else speaks for itself. */
function tellRefusal(answer: FailedResult, fallback: string): void {
  const details = (answer.data as { details?: unknown } | undefined)?.details;
  if (parseQueueCapacityDetails(details)) showGlobalToast(formatQueueFullError(details), 'error');
  else showGlobalErrorNotice(answer, { fallback });
}

/** What was asked about is handed in once, or called off. */
export function createSubmission({ get, set, around, isShown }: Part): Submission {
  /** What makes two submissions the same. */
  const workOf = ({ source, uploadId, companies, isAgain }: NewChecks) => [
    around.userId(),
    [source, uploadId, companies, isAgain],
  ];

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
    const limit = Math.min(mostRowsAtOnce(sheet.upload, queue), queue?.remaining_companies ?? Infinity);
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

  const createConfirmedTask = async (checks: NewChecks) => {
    const { source, companies, uploadId } = checks;
    // The note was typed for the files beside it.
    const note = uploadId ? get().note.trim() : '';
    const task: NewBackgroundCheckTask = {
      client_token: handedIn.tokenFor(workOf(checks), isTyped(checks) ? namesOf(companies) : []),
      source,
      confirmed: true,
      companies: [...companies],
      ...(uploadId && { upload_id: uploadId }),
      ...(note && { extra_note: note }),
    };
    const first = await createBackgroundCheckTask(task);
    // By its token the service knows what it has begun already.
    const answer = isResponseLost(first) ? await createBackgroundCheckTask(task) : first;
    if (!isOutcomeUnknown(answer)) handedIn.forget(task.client_token);
    if (answer.error !== undefined) return answer;
    set({ confirmation: null });
    const left = uploadId ? takeNextBatch(companies) : 0;
    if (uploadId) {
      set({ note: '' });
      void get().loadRecentUploads();
    }
    if (isTyped(checks)) {
      forgetTyped(namesOf(companies));
      set({ text: '' });
    }
    around.prospects.getState().clearSelectedCompanies();
    await showTask(answer.data, companies, left > 0);
    return answer;
  };

  const confirmCardRecognition = async ({ companies, taskId, isOfImages }: ReadCards) => {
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

  const removeTyped = (names: ReadonlySet<string>) => {
    if (!names.size) return;
    set(({ text }) => ({ text: removeCompanies(text, ({ company_name: name }) => names.has(name)) }));
    forgetTyped([...names]);
  };

  /** Whether some of these checks have begun since the question was asked. A submission from here is known by its token. */
  const isTaken = async (checks: NewChecks): Promise<ApiResult<boolean>> => {
    const { companies, uploadId } = checks;
    const no = { data: false, status: 200 };
    if (handedIn.has(workOf(checks))) return no;
    if (isTyped(checks)) {
      const begun = await readBegunTyped(namesOf(companies));
      if (begun.error !== undefined) return begun;
      removeTyped(begun.data);
      return { ...begun, data: begun.data.size > 0 };
    }
    if (checks.source === 'prospect') {
      const ids = companies.flatMap(({ prospect_company_basic_id: id }) => id ?? []);
      const begun = await readBegunProspects(around.prospects, ids);
      return begun.error === undefined ? { ...begun, data: begun.data.size > 0 } : begun;
    }
    if (uploadId === undefined) return no;
    const rows = await readSubmittedRows(uploadId);
    if (rows.error !== undefined) return rows;
    return {
      ...rows,
      data: companies.some(({ source_row: row }) => row !== undefined && rows.data.has(row)),
    };
  };

  /** Shows what is left after some of the companies in question were submitted elsewhere. */
  const askAboutTheRest = ({ source }: NewChecks) => {
    // The list has unticked the submitted ones.
    const isAnyLeft = around.prospects.getState().selectedCompanyIds.length > 0;
    if (source === 'prospect' && isAnyLeft) return get().startProspectChecks();
    if (source === 'sheet') return get().startSheetChecks();
    return showGlobalToast(ALREADY_SUBMITTED, 'warning');
  };

  const cancelCards = async (taskId: number): Promise<void> => {
    const answer = await cancelBackgroundCheckTask(taskId);
    if (answer.error !== undefined)
      showGlobalErrorNotice(answer, {
        fallback: '取消失败，请稍后到背调记录中处理',
        onRetry: () => cancelCards(taskId),
      });
    await get().reload();
  };

  return {
    confirmation: null,
    confirmSubmitting: false,

    async settleHandedIn() {
      if (get().confirmation) return;
      const begun = await readBegunTyped(namesOf(parseCompanyList(get().text)));
      // The question that was opened meanwhile looks for itself.
      if (begun.error === undefined && !get().confirmation) removeTyped(begun.data);
    },

    async confirm() {
      const { confirmation, confirmSubmitting, reload } = get();
      if (!confirmation || confirmSubmitting) return;
      set({ confirmSubmitting: true });
      const isCard = confirmation.source === 'card';
      if (!isCard) {
        const taken = await isTaken(confirmation);
        if (taken.error !== undefined) {
          set({ confirmSubmitting: false });
          const onRetry = () => (get().confirmation === confirmation ? get().confirm() : undefined);
          return showGlobalErrorNotice(taken, { onRetry });
        }
        if (taken.data) {
          set({ confirmation: null, confirmSubmitting: false });
          return askAboutTheRest(confirmation);
        }
      }
      const answer = await (isCard
        ? confirmCardRecognition(confirmation)
        : createConfirmedTask(confirmation));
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
      if (confirmation.source !== 'card') return get().settleHandedIn();
      if (confirmation.isOfImages) clearCardImages();
      // Nobody could say yes: the cards wait among the records until there is room.
      if (mustWaitForRoom(confirmation.companies.length, queue)) {
        if (confirmation.isOfImages) set({ note: '' });
        showGlobalToast(CARDS_WAIT, 'info');
        return reload();
      }
      await cancelCards(confirmation.taskId);
    },
  };
}
