import { poll } from '@/core/http/poll';
import { runAfterTyping } from '@/design/overlay';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { getChangedFileError } from '@/platform/files';
import { rememberSelection } from '@/platform/remember-selection';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import {
  cancelBackgroundCheckTask,
  createBackgroundCheckTask,
  createCheckToken,
  getBackgroundCheckTask,
  isConfirmed,
} from '../api';
import { uploadBackgroundCheckCardFiles } from '../cards/upload-cards';
import { isFreeMail } from '../rules/company-line';
import {
  CARD_RECOGNITION_PLACEHOLDER_NAME,
  type BackgroundCheckCompanyInput,
  type BackgroundCheckTask,
} from '../types';
import { NO_SESSION } from './intake';
import { CARDS_AWAIT_CONFIRMATION } from './submission';
import type { CardCompanies, CardFlow, SliceContext } from './types';

const CARD_RECOGNITION_POLL_INTERVAL_MS = 1500;
/** Counted in polls, so that time in sleep mode does not count. */
const CARD_RECOGNITION_TIMEOUT_MS = 120_000;
/** The number of failed polls in a row before an error is shown. High, since the service continues to read the cards. */
const MAX_FAILED_POLLS = 30;

export const CARDS_CONFIRMED_ELSEWHERE = '名片里的公司已在其他设备上确认，请查看背调记录';
const NO_COMPANY_FOUND = '没有识别到公司，请换一张带公司信息的图片';
const FAILURES = new Map([
  ['card_recognition_empty', NO_COMPANY_FOUND],
  ['card_recognition_failed', '名片识别失败，请稍后重试'],
]);
const failureText = ({ error_code: code = '' }: BackgroundCheckTask['task']): string =>
  FAILURES.get(code) ?? '名片识别失败，请重新上传';
const END_STATES: readonly string[] = ['awaiting_confirm', 'failed', 'canceled', 'succeeded', 'partial'];

/** The companies on the cards, each once: several cards may show its front and back, or two of its people. */
function companiesOf({ items }: BackgroundCheckTask): BackgroundCheckCompanyInput[] {
  const companies: BackgroundCheckCompanyInput[] = [];
  for (const { company_name, domain, email } of items) {
    if (!company_name.trim() || company_name === CARD_RECOGNITION_PLACEHOLDER_NAME) continue;
    const isSame = (other: BackgroundCheckCompanyInput) =>
      (domain && !isFreeMail(domain) && other.domain?.toLowerCase() === domain.toLowerCase()) ||
      other.company_name.trim().toLowerCase() === company_name.trim().toLowerCase();
    const company = { company_name, ...(domain && { domain }), ...(email && { email }) };
    const known = companies.find(isSame);
    // A later card only adds what the earlier ones lack.
    if (known) Object.assign(known, { ...company, ...known });
    else companies.push(company);
  }
  return companies;
}

/** Whether the companies were confirmed on another device, while this computer was asleep or offline. */
const isConfirmedElsewhere = (result: BackgroundCheckTask): boolean =>
  isConfirmed(result) && !result.task.error_code && companiesOf(result).length > 0;

/** Shows an error and returns null, as the result of the failed step. */
const fail = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};

const offerConfirmation = (): void =>
  showGlobalToast(CARDS_AWAIT_CONFIRMATION, 'info', undefined, {
    label: '去确认',
    onPress: () => navigation.navigate(NAVIGATION_ROUTES.BGCHECK),
  });

/** Reads companies from images of business cards. */
export function createCardFlow({ get, set, dependencies, isMounted }: SliceContext): CardFlow {
  /** The images and note whose reading has not ended. Another attempt continues it, since the service recognizes the token. */
  let reading: { content: string; token: string } | undefined;

  /** The user left the page and has opened it again. Its records show the result. */
  const isReopened = () => !isMounted() && navigation.isCurrentRoute(NAVIGATION_ROUTES.BGCHECK);

  /** Uploads the images and creates the task that reads those which the user has not removed meanwhile. */
  const createTask = async () => {
    const readChosen = rememberSelection(() => get().images);
    const uploaded = readChosen();
    const userId = dependencies.userId();
    if (!userId) return fail(NO_SESSION);
    const uploadResponse = await uploadBackgroundCheckCardFiles(uploaded, userId);
    // The user may be writing the note, which belongs to the task.
    await new Promise<void>(runAfterTyping);
    // Another user has signed in, who must not receive or pay for the cards.
    if (dependencies.userId() !== userId) return null;
    if (uploadResponse.error !== undefined) {
      // A changed file fails like a broken connection, on every retry.
      const changed = await getChangedFileError(uploaded.map(({ file }) => file));
      if (changed) return fail(changed);
      showGlobalErrorNotice(uploadResponse, { fallback: '名片上传失败' });
      return null;
    }
    const images = readChosen();
    if (!images.length) return null;
    const extra_note = get().note.trim();
    const content = JSON.stringify([extra_note, ...images.map(({ uri }) => uri)]);
    if (reading?.content !== content) reading = { content, token: createCheckToken() };
    // Covers the page: what the user added to the note now would not reach the task.
    set({ cardStage: 'recognizing' });
    const response = await createBackgroundCheckTask({
      client_token: reading.token,
      source: 'card',
      confirmed: true,
      card_files: uploadResponse.data.filter((_, index) => images.includes(uploaded[index]!)),
      ...(extra_note && { extra_note }),
    });
    if (response.error === undefined) return { taskId: response.data.task.id, images };
    showGlobalErrorNotice(response, { fallback: '创建名片背调任务失败' });
    return null;
  };

  /** Polls a task until its cards are read. After a failure the next attempt continues the same task. */
  const waitForResult = async ({
    taskId,
    images,
  }: Pick<CardCompanies, 'taskId' | 'images'>): Promise<BackgroundCheckTask | null> => {
    const run = await poll({
      request: () => getBackgroundCheckTask(taskId),
      hasEnded: (result) => END_STATES.includes(result.task.status) || isConfirmedElsewhere(result),
      intervalMs: CARD_RECOGNITION_POLL_INTERVAL_MS,
      maxRequests: CARD_RECOGNITION_TIMEOUT_MS / CARD_RECOGNITION_POLL_INTERVAL_MS,
      maxFailures: MAX_FAILED_POLLS,
    });
    if (run.end !== 'failed') reading = undefined;
    if (run.end === 'done') {
      const { task } = run.result;
      if (task.status === 'awaiting_confirm') return run.result;
      if (isConfirmedElsewhere(run.result)) {
        // Reading these images again would charge their companies again.
        for (const { uri } of images) get().removeCardImage(uri);
        set({ note: '' });
        if (isMounted()) showGlobalToast(CARDS_CONFIRMED_ELSEWHERE, 'info');
        return null;
      }
      if (task.status === 'failed') return isReopened() ? null : fail(failureText(task));
      return isMounted() ? fail('名片识别未完成，请重新上传') : null;
    }
    // The user has left the page or signed out.
    if (!isMounted() || run.end === 'aborted') return null;
    if (run.end === 'timeout') {
      void cancelBackgroundCheckTask(taskId);
      return fail('名片识别超时，请重新上传');
    }
    showGlobalErrorNotice(run.failure, { fallback: '名片识别状态获取失败' });
    return null;
  };

  const openConfirmation = async (task: BackgroundCheckTask, images: CardCompanies['images']) => {
    const companies = companiesOf(task);
    if (companies.length)
      await get().requestConfirmation({ kind: 'cards', companies, taskId: task.task.id, images });
    else fail(NO_COMPANY_FOUND);
  };

  return {
    cardStage: null,
    async recognizeCardImages() {
      const userId = dependencies.userId();
      set({ cardStage: 'uploading' });
      const created = await createTask();
      const task = created && (await waitForResult(created));
      set({ cardStage: null });
      if (task && created.images.some((image) => !get().images.includes(image))) {
        // Which companies were on a removed image is unknown.
        void cancelBackgroundCheckTask(created.taskId);
        fail('名片识别未完成，请重新上传');
      } else if (task) {
        if (isMounted()) await openConfirmation(task, created.images);
        if (!isMounted() && !isReopened() && dependencies.userId() === userId) offerConfirmation();
      } else if (created && isMounted()) void get().reload();
    },
    async reviewCardTask(taskId) {
      const response = await getBackgroundCheckTask(taskId);
      if (response.error !== undefined)
        return showGlobalErrorNotice(response, { fallback: '背调任务加载失败' });
      await openConfirmation(response.data, []);
    },
  };
}
