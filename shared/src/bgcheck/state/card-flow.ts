import { pause } from '@/platform/pause';
import { poll } from '@/core/http/poll';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { getChangedFileError } from '@/platform/files';
import { latestRun } from '@/platform/latest-run';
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
const CONFIRMATION_POLL_MS = 300;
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
  /** The images whose reading has not ended. Another attempt continues it, since the service recognizes the token. */
  let reading: { images: string; token: string } | undefined;

  /** The user left the page and has opened it again. Its records show the result. */
  const isReopened = () => !isMounted() && navigation.isCurrentRoute(NAVIGATION_ROUTES.BGCHECK);

  /** Uploads the images and creates the task that reads them. */
  const createTask = async (client_token: string): Promise<BackgroundCheckTask | null> => {
    const { images, note } = get();
    const userId = dependencies.userId();
    if (!userId) return fail(NO_SESSION);
    const uploadResponse = await uploadBackgroundCheckCardFiles(images, userId);
    // Another user has signed in, who must not receive or pay for the cards.
    if (dependencies.userId() !== userId) return null;
    if (uploadResponse.error !== undefined) {
      // A changed file fails like a broken connection, on every retry.
      const changed = await getChangedFileError(images.map(({ file }) => file));
      if (changed) return fail(changed);
      showGlobalErrorNotice(uploadResponse, { fallback: '名片上传失败' });
      return null;
    }
    const extra_note = note.trim();
    const response = await createBackgroundCheckTask({
      client_token,
      source: 'card',
      confirmed: true,
      card_files: uploadResponse.data,
      ...(extra_note && { extra_note }),
    });
    if (response.error === undefined) return response.data;
    showGlobalErrorNotice(response, { fallback: '创建名片背调任务失败' });
    return null;
  };

  /** Polls a task until its cards are read. After a failure the next attempt continues the same task. */
  const waitForResult = async (
    id: number,
    images: CardCompanies['images'],
  ): Promise<BackgroundCheckTask | null> => {
    const run = await poll({
      request: () => getBackgroundCheckTask(id),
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
      void cancelBackgroundCheckTask(id);
      return fail('名片识别超时，请重新上传');
    }
    showGlobalErrorNotice(run.failure, { fallback: '名片识别状态获取失败' });
    return null;
  };

  /** Waits until the open confirmation is closed, so that no other one appears under the pointer. */
  const waitForConfirmation = async (): Promise<void> => {
    while (get().confirmation && isMounted()) await pause(CONFIRMATION_POLL_MS);
  };
  const reviewLoad = latestRun();

  const openConfirmation = (task: BackgroundCheckTask, images: CardCompanies['images']) => {
    const companies = companiesOf(task);
    if (companies.length)
      get().requestConfirmation({ kind: 'cards', companies, taskId: task.task.id, images });
    else fail(NO_COMPANY_FOUND);
  };

  return {
    cardStage: null,
    async recognizeCardImages() {
      const { images } = get();
      const userId = dependencies.userId();
      set({ cardStage: 'uploading' });
      const uris = JSON.stringify(images.map(({ uri }) => uri));
      if (reading?.images !== uris) reading = { images: uris, token: createCheckToken() };
      const created = await createTask(reading.token);
      if (created) set({ cardStage: 'recognizing' });
      const task = created && (await waitForResult(created.task.id, images));
      set({ cardStage: null });
      if (task) {
        await waitForConfirmation();
        if (isMounted()) openConfirmation(task, images);
        else if (!isReopened() && dependencies.userId() === userId) offerConfirmation();
      } else if (created && isMounted()) void get().reload();
    },
    async reviewCardTask(taskId) {
      const isCurrent = reviewLoad.start();
      const response = await getBackgroundCheckTask(taskId);
      if (!isCurrent()) return;
      if (response.error === undefined) openConfirmation(response.data, []);
      else showGlobalErrorNotice(response, { fallback: '背调任务加载失败' });
    },
  };
}
