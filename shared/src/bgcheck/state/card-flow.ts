import { pause } from '@/platform/pause';
import { poll, type PollEnd } from '@/core/http/poll';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { getChangedFileError } from '@/platform/files';
import { latestRun } from '@/platform/latest-run';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { cancelBackgroundCheckTask, createBackgroundCheckTask, getBackgroundCheckTask } from '../api';
import { uploadBackgroundCheckCardFiles } from '../cards/upload-cards';
import {
  CARD_RECOGNITION_PLACEHOLDER_NAME,
  type BackgroundCheckCompanyInput,
  type BackgroundCheckTask,
} from '../types';
import { handedIn } from './handed-in';
import { NO_SESSION } from './intake';
import { CARDS_WAIT } from './submission';
import type { CardFlow, Part } from './types';

const CARD_RECOGNITION_POLL_INTERVAL_MS = 1500;
/** Of the computer being awake: asleep, it knows nothing of cards that have been read meanwhile. */
const CARD_RECOGNITION_TIMEOUT_MS = 120_000;
const OPEN_QUESTION_LOOK_MS = 300;
/** So many looks in a row may go unanswered: whoever is told of a failure has the same cards read again. */
const LOST_LOOKS_ALLOWED = 30;

const NOBODY = '没有识别到公司，请换一张带公司信息的图片';
const FAILURES = new Map([
  ['card_recognition_empty', NOBODY],
  ['card_recognition_failed', '名片识别失败，请稍后重试'],
]);
const END_STATES: readonly string[] = ['awaiting_confirm', 'failed', 'canceled', 'succeeded', 'partial'];

const companiesOf = ({ items }: BackgroundCheckTask): BackgroundCheckCompanyInput[] =>
  items
    .filter(({ company_name: name }) => name.trim() && name !== CARD_RECOGNITION_PLACEHOLDER_NAME)
    .map(({ company_name, domain, email }) => ({
      company_name,
      ...(domain && { domain }),
      ...(email && { email }),
    }));

/** By then the page was left: its list of records has the cards. */
function tellOfCards(run: PollEnd<BackgroundCheckTask>): null {
  if (run.end !== 'done' || navigation.isCurrentRoute(NAVIGATION_ROUTES.BGCHECK)) return null;
  const { status, error_code: code = '' } = run.answer.task;
  if (status === 'failed') return fail(FAILURES.get(code) ?? '名片识别失败，请重新上传');
  if (status === 'awaiting_confirm')
    showGlobalToast(CARDS_WAIT, 'info', undefined, {
      label: '去确认',
      onPress: () => navigation.navigate(NAVIGATION_ROUTES.BGCHECK),
    });
  return null;
}

const fail = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};

/** From pictures to the companies on them. */
export function createCardFlow({ get, set, around, isShown }: Part): CardFlow {
  /** Uploads the pictures and has the service read them. */
  const send = async (client_token: string): Promise<BackgroundCheckTask | null> => {
    const { images, note } = get();
    const userId = around.userId();
    if (!userId) return fail(NO_SESSION);
    const stored = await uploadBackgroundCheckCardFiles(images, userId);
    // Another user's account must neither get the cards nor pay for them.
    if (around.userId() !== userId) return null;
    if (stored.error !== undefined) {
      // It looks like a broken connection, also after every retry.
      const changed = await getChangedFileError(images.map(({ file }) => file));
      if (changed) return fail(changed);
      showGlobalErrorNotice(stored, { fallback: '名片上传失败' });
      return null;
    }
    const extra_note = note.trim();
    const answer = await createBackgroundCheckTask({
      client_token,
      source: 'card',
      confirmed: true,
      card_files: stored.data,
      ...(extra_note && { extra_note }),
    });
    if (answer.error === undefined) return answer.data;
    showGlobalErrorNotice(answer, { fallback: '创建名片背调任务失败' });
    return null;
  };

  /**
   * Follows a task until its cards have been read. If that fails, the next press finds the same task again.
   */
  const read = async (
    begun: BackgroundCheckTask,
    clientToken: string,
  ): Promise<BackgroundCheckTask | null> => {
    const { id } = begun.task;
    const userId = around.userId();
    const run = await poll({
      ask: () => getBackgroundCheckTask(id),
      ended: ({ task }) => END_STATES.includes(task.status) || around.userId() !== userId,
      every: CARD_RECOGNITION_POLL_INTERVAL_MS,
      atMost: CARD_RECOGNITION_TIMEOUT_MS / CARD_RECOGNITION_POLL_INTERVAL_MS,
      failuresAllowed: LOST_LOOKS_ALLOWED,
    });
    if (run.end !== 'failed') handedIn.forget(clientToken);
    if (!isShown()) return tellOfCards(run);
    if (run.end === 'failed') {
      showGlobalErrorNotice(run.failure, { fallback: '名片识别状态获取失败' });
      return null;
    }
    if (run.end !== 'done') {
      void cancelBackgroundCheckTask(id);
      return fail('名片识别超时，请重新上传');
    }
    const { status, error_code: code = '' } = run.answer.task;
    if (status === 'failed') return fail(FAILURES.get(code) ?? '名片识别失败，请重新上传');
    return status === 'awaiting_confirm' ? run.answer : fail('名片识别未完成，请重新上传');
  };

  /** Whoever is about to say yes to one question must not find another one under the button. */
  const untilAnswered = async (): Promise<void> => {
    while (get().confirmation && isShown()) await pause(OPEN_QUESTION_LOOK_MS);
  };
  const nextReview = latestRun();

  const ask = (task: BackgroundCheckTask, isOfImages: boolean) => {
    const companies = companiesOf(task);
    if (companies.length) get().ask({ source: 'card', companies, taskId: task.task.id, isOfImages });
    else fail(NOBODY);
  };

  return {
    cardStage: null,
    async recognizeCardImages() {
      if (get().cardStage || !get().images.length) return;
      set({ cardStage: 'uploading' });
      const token = handedIn.tokenFor([around.userId(), get().images.map(({ uri }) => uri)]);
      const begun = await send(token);
      if (begun) set({ cardStage: 'recognizing' });
      const task = begun && (await read(begun, token));
      set({ cardStage: null });
      await untilAnswered();
      if (task) ask(task, true);
      else if (begun && isShown()) void get().reload();
    },
    async reviewCardTask(taskId) {
      const isCurrent = nextReview();
      const answer = await getBackgroundCheckTask(taskId);
      // Something else has been asked for since; the record still offers this.
      if (!isCurrent() || get().confirmation) return;
      if (answer.error === undefined) ask(answer.data, false);
      else showGlobalErrorNotice(answer, { fallback: '背调任务加载失败' });
    },
  };
}
