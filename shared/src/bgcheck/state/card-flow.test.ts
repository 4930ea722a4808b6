import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { betweenSessions } from '@/core/session/current-session';
import { Toast } from '@/platform/toast';
import { startRouter } from '@/testing/start-router';
import { createCardFlow } from './card-flow';
import type { CardFlow, SliceContext } from './types';

const service = testService({ as: 'complete' });

const newCard = () => new File(['x'], '名片.png', { type: 'image/png' });
const openFlow = (file: File, context: object = {}, state: object = {}) => {
  const images = [{ uri: 'blob:1', fileName: file.name, type: file.type, fileSize: 1, file }];
  return createCardFlow({
    get: () => ({ images, note: '', cardStage: null, ...state }),
    set: () => undefined,
    dependencies: { userId: () => 'one' },
    isMounted: () => true,
    ...context,
  } as unknown as SliceContext);
};
const recognize = (...flow: Parameters<typeof openFlow>) => openFlow(...flow).recognizeCardImages();

test('does not create a task for another user who signs in during the upload', async () => {
  let userId = 'one';
  const recognition = recognize(newCard(), { dependencies: { userId: () => userId } });
  userId = 'two';
  await recognition;
  expect(service.sent('POST /background-check/tasks')).toEqual([]);
});

test('sends the note with what was typed during the upload, and then covers it', async () => {
  const state = { note: '看付款记录' };
  const stages: unknown[] = [];
  const set = ({ cardStage }: Pick<CardFlow, 'cardStage'>) =>
    stages.push([cardStage, service.sent('POST /background-check/tasks').length]);
  const recognition = recognize(newCard(), { set }, state);
  state.note += '和诉讼';
  service.faults.add({ path: '/background-check/tasks', status: 403, afterwards: true });
  await recognition;
  expect(service.sent('POST /background-check/tasks')).toMatchObject([{ extra_note: '看付款记录和诉讼' }]);
  expect(stages).toEqual([
    ['uploading', 0],
    ['recognizing', 0],
    [null, 1],
  ]);
});

test.each([
  [
    'a file that was changed after it was selected, instead of a network error',
    Object.assign(newCard(), { slice: () => new Blob() }),
    /^「名片.png」选好后又有改动/,
  ],
  ['an upload that failed without a network', newCard(), /网络/],
])('reports %s', async (_, file, text) => {
  const shown = vi.spyOn(Toast, 'show').mockClear();
  service.faults.add({ path: '/storage/*', method: 'POST', offline: true });
  await recognize(file);
  expect(shown.mock.lastCall?.[0].text1).toMatch(text);
});

const taskWith = (status: string) => ({ data: { task: { id: 1, status }, items: [] } });
test('reports no timeout when the user signs out while the cards are read', async () => {
  const shown = vi.spyOn(Toast, 'show').mockClear();
  service.faults.add({ path: '/background-check/tasks', body: taskWith('recognizing') });
  service.faults.add({ path: '/background-check/tasks/1', body: taskWith('recognizing') });
  const recognition = recognize(newCard(), {}, { reload: async () => undefined });
  await vi.waitFor(() => expect(service.sent('GET /background-check/tasks/1')).not.toEqual([]));
  await betweenSessions(async () => undefined);
  await recognition;
  expect(shown).not.toHaveBeenCalled();
});

test.each([
  [
    'cancels cards that are not read in time; another attempt starts again',
    { body: taskWith('recognizing') },
    '名片识别超时，请重新上传',
    1,
    '',
    2,
  ],
  [
    'does not cancel cards that may still be read; another attempt continues',
    { status: 500 },
    '服务暂时不可用，请稍后重试',
    0,
    '',
    1,
  ],
  [
    'another attempt with a changed note starts again',
    { status: 500 },
    '服务暂时不可用，请稍后重试',
    0,
    '看付款记录',
    2,
  ],
])('%s', async (_, fault, text, cancellations, newNote, taskCount) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const shown = vi.spyOn(Toast, 'show');
  const task = { path: '/background-check/tasks', afterwards: true };
  service.faults.add({ ...task, body: taskWith('recognizing'), times: 1 });
  service.faults.add({ path: '/background-check/tasks/1', ...fault });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const state = { reload: async () => undefined, note: '' };
  const flow = openFlow(newCard(), {}, state);
  const recognition = flow.recognizeCardImages();
  await vi.advanceTimersByTimeAsync(150_000);
  vi.useRealTimers();
  await recognition;
  expect(shown.mock.lastCall?.[0].text1).toBe(text);
  await vi.waitFor(() =>
    expect(service.sent('POST /background-check/tasks/1/cancel')).toHaveLength(cancellations),
  );
  service.faults.add({ ...task, status: 403 });
  state.note = newNote;
  await flow.recognizeCardImages();
  const tokens = service
    .sent('POST /background-check/tasks')
    .map((request) => (request as { client_token: string }).client_token);
  expect(tokens).toHaveLength(2);
  expect(new Set(tokens).size).toBe(taskCount);
});

test('asks for no confirmation if the cards show no company', async () => {
  const shown = vi.spyOn(Toast, 'show');
  service.faults.add({ path: '/background-check/tasks', body: taskWith('recognizing') });
  service.faults.add({ path: '/background-check/tasks/1', body: taskWith('awaiting_confirm') });
  const requestConfirmation = vi.fn<() => void>();
  await recognize(newCard(), {}, { requestConfirmation });
  expect(shown.mock.lastCall?.[0].text1).toMatch(/^没有识别到公司/);
  expect(requestConfirmation).not.toHaveBeenCalled();
});

test.each([
  { screen: '/customer', userId: 'one', isNotified: true },
  // The page shows the cards in its records.
  { screen: '/bgcheck', userId: 'one', isNotified: false },
  { screen: '/customer', userId: 'two', isNotified: false },
])(
  'when cards wait for another confirmation to close and the user has left: %o',
  async ({ screen, userId, isNotified }) => {
    startRouter(screen);
    const shown = vi.spyOn(Toast, 'show').mockClear();
    service.faults.add({ path: '/background-check/tasks', body: taskWith('recognizing') });
    service.faults.add({ path: '/background-check/tasks/1', body: taskWith('awaiting_confirm') });
    let hasLeft = false;
    const set = ({ cardStage }: Pick<CardFlow, 'cardStage'>) => {
      const areCardsRead = cardStage === null;
      if (areCardsRead) hasLeft = true;
    };
    const context = {
      isMounted: () => !hasLeft,
      set,
      dependencies: { userId: () => (hasLeft ? userId : 'one') },
    };
    await recognize(newCard(), context, { confirmation: {} });
    const notices = shown.mock.calls.map(([{ text1 }]) => text1);
    expect(notices).toEqual(isNotified ? ['名片已识别，等你确认后开始背调'] : []);
  },
);
