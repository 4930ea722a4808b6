import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import type { ChatSession } from './chat-session';
import { ACCOUNT, ANSWER, CHAT, installFakeSearch, open } from './testing/fake-search';
import type { ChatInterrupt, ChatMessage } from './types';

const fake = installFakeSearch();
const notices = vi.spyOn(Toast, 'show');
beforeEach(() => {
  notices.mockClear();
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  fake.service.script = [];
});

const resume_value = {
  type: 'selection',
  value: 0,
  approval_id: null,
  remember_today: false,
  resume_at: '2026-01-05T08:00:00.000Z',
} as const;
const OPEN: ChatInterrupt = { message: '继续背调？' };
const ANSWERED: ChatInterrupt = { ...OPEN, resume_value };
const withQuestions = (...interrupts: ChatInterrupt[]): ChatMessage => ({
  id: ANSWER,
  type: 'SYSTEM',
  message: '',
  interrupts,
});
/** Shows the question as answered and sends the user's answer. */
function answerQuestion(session: ChatSession) {
  session.messages.write(CHAT, [withQuestions(ANSWERED)]);
  const onSettled = vi.fn<(accepted: boolean) => void>();
  const answer = { message: '0', message_id: ANSWER, resume_value, onSettled };
  void session.streams.startGlobalSSEStream({ ...ACCOUNT, chatId: CHAT, ...answer });
  return onSettled;
}

const ANSWERED_ELSEWHERE = {
  ...OPEN,
  resume_value: { ...resume_value, resume_at: '2026-01-05T07:59:00.000Z' },
};
test.each([
  ['the next question exists', [ANSWERED, { message: '哪个市场？' }]],
  ['another window has answered the question', [ANSWERED_ELSEWHERE]],
])('an answer counts as accepted if %s, even if the connection broke at once', async (_, questions) => {
  fake.service.stored = [withQuestions(...questions)];
  fake.service.faults = [{ cutAfter: 0 }];
  const onSettled = answerQuestion(open());
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onSettled.mock.calls).toEqual([[true]]);
  expect(notices).not.toHaveBeenCalled();
});

test.each([{ arrives: true }, { arrives: false }])(
  'an answer is settled although the user signs out and in meanwhile: %o',
  async ({ arrives }) => {
    fake.service.stored = [withQuestions(OPEN)];
    fake.service.questionDelay = 1000;
    const session = open();
    const onSettled = answerQuestion(session);
    await vi.advanceTimersByTimeAsync(100);
    session.setAccount(null);
    session.signOut();
    session.setAccount(ACCOUNT);
    if (arrives) fake.service.stored = [withQuestions(ANSWERED)];
    await session.loader.refresh(CHAT);
    // The first request can still arrive, and a second one would be charged too.
    expect(onSettled).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(40_000);
    expect(onSettled.mock.calls).toEqual([[arrives]]);
  },
);

test('an answer counts as accepted once the assistant continues on a new connection, even if its status cannot be read', async () => {
  const { service } = fake;
  service.stored = [withQuestions(OPEN)];
  service.script = ['背', '调', '报', '告'].map((v) => ({ type: 'f', mid: ANSWER, v }));
  service.frameInterval = 1000;
  service.faults = [{ cutAfter: 0 }];
  globalThis.fetch = async (...request) => {
    const response = await service.fetch(...request);
    const isStatus = service.requests.at(-1)?.route === 'GET stream-status';
    return isStatus ? Response.json({}, { status: 502 }) : response;
  };
  const onSettled = answerQuestion(open());
  await vi.advanceTimersByTimeAsync(2500);
  expect(service.isActive).toBe(true);
  expect(onSettled.mock.calls).toEqual([[true]]);
});
