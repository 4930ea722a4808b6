/*
 * Checks when the feedback card asks, what it sends and what outlasts its unmounting. A table
 * covers how a message is mapped to a scene; the other tests draw the card against a test service
 * and click through it as a user would. They share one answer that qualifies for a question, and
 * faults added to the service stand for failed or lost responses.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { AuthProvider, createAuthStore } from '@/core/auth';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { testService } from '../../../../../service/testing';
import type { ChatMessage } from '@/conversation/types';
import { ChatFeedbackCard } from './ChatFeedbackCard';
import { resolveFeedbackScene } from './feedback-scene';

const service = testService({ as: 'complete' });
const answer: ChatMessage = {
  id: 7,
  type: 'SYSTEM',
  message: '好的',
  kb_used: true,
  intent: ['acquisition'],
};

// Each row changes at most one field of the answer. The plain string as `intent` and the text
// "true" as `kb_used` check that malformed values give no question; `as never` gets them past the
// type checker. Among the interrupts, null entries are ignored, while an entry without
// `resumed_at` suppresses the question until it has one.
test.each<[Partial<ChatMessage>, string | null]>([
  [{}, 'chat_acquisition'],
  [{ intent: ['outreach_email', 'client_develop'] }, 'chat_acquisition'],
  [{ intent: ['company_background_check'] }, 'background_check'],
  [{ intent: ['greeting'] }, null],
  [{ intent: 'acquisition' as never }, null],
  [{ kb_used: 'true' as never }, null],
  [{ type: 'USER' }, null],
  [{ isGenerating: true }, null],
  [{ interrupts: [null, {}] }, null],
  [{ interrupts: [null, { resumed_at: '2025-03-01T08:00:00Z' }] }, 'chat_acquisition'],
])('%j asks about %s', (more, scene) => expect(resolveFeedbackScene({ ...answer, ...more })).toBe(scene));

test('asks once, keeps the text after a failure and thanks after success', async () => {
  const user = userEvent.setup();
  const { rerender, unmount } = render(<ChatFeedbackCard message={answer} />);
  await user.click(await screen.findByRole('button', { name: '填写反馈' }));
  await user.click(screen.getByRole('radio', { name: /^有提升：/ }));
  await user.type(screen.getByRole('textbox'), '行业更准');
  // Changing the choice empties the field, because the text was written for the other choice.
  await user.click(screen.getByRole('radio', { name: /^没提升：/ }));
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('');
  // The spaces around the text are deliberate: the field must keep them after a failure, while the
  // request must carry the trimmed text.
  await user.type(screen.getByRole('textbox'), ' 不够相关 ');
  // A newer answer arrived and was deleted.
  rerender(<ChatFeedbackCard message={answer} enabled={false} />);
  // Disabling the card unmounts the form, so the choice checked below can only come from the
  // stored draft, not from component state.
  expect(screen.queryByRole('textbox')).toBeNull();
  rerender(<ChatFeedbackCard message={answer} />);
  expect(screen.getByRole('radio', { name: /^没提升：/ }).getAttribute('aria-checked')).toBe('true');
  // Fails one request only, so the first submission is refused and the second goes through.
  service.faults.add({ path: '/feedbacks/product', method: 'POST', times: 1 });
  const submit = () => user.click(screen.getByRole('button', { name: '提交反馈' }));
  await submit();
  // While sending, the button has another label. Finding it under this name means that the form
  // can be submitted again.
  await screen.findByRole('button', { name: '提交反馈' });
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe(' 不够相关 ');
  await submit();
  await screen.findByText('已收到，感谢反馈。');
  // Compares the last request, the one after the failure. The numeric message id 7 is sent as the
  // string "7".
  expect(service.sent('POST /feedbacks/product').at(-1)).toEqual({
    source: 'chat_card',
    scene: 'chat_acquisition',
    subject_type: 'message',
    subject_id: '7',
    rating: 1,
    tags: ['kb_quality_down'],
    content: '不够相关',
    kb_used: true,
    context: { kb_quality: 'down' },
  });

  // On another visit the service knows the feedback, and the prompt is not reported again.
  unmount();
  render(<ChatFeedbackCard message={answer} />);
  await screen.findByText('已收到，感谢反馈。');
  expect(service.sent('POST /feedbacks/product/shown')).toHaveLength(1);
});

test('stays closed after being dismissed, and reports it to the service', async () => {
  render(<ChatFeedbackCard message={answer} />);
  await userEvent.click(await screen.findByRole('button', { name: '关闭反馈' }));
  expect(screen.queryByRole('button')).toBeNull();
  // The card closes without waiting for this request, so the test has to. The body names the scene
  // and not the message.
  await waitFor(() =>
    expect(service.sent('POST /feedbacks/product/dismiss')).toEqual([{ scene: 'chat_acquisition' }]),
  );
});

test('thanks for feedback that was saved although the response was lost', async () => {
  render(<ChatFeedbackCard message={answer} />);
  await userEvent.click(await screen.findByRole('button', { name: '填写反馈' }));
  await userEvent.click(screen.getByRole('radio', { name: /^有提升：/ }));
  // The response is cut off, not the request, so the feedback is saved although the answer is
  // lost. The card gives thanks after a submission only if the call comes back without an error.
  service.faults.add({ path: '/feedbacks/product', method: 'POST', cutAfter: 0, times: 1 });
  await userEvent.click(screen.getByRole('button', { name: '提交反馈' }));
  await screen.findByText('已收到，感谢反馈。');
});

/**
 * Signs in on the service and puts the same user into a new auth store, so that requests and
 * drafts belong to one user. As each call creates its own store, nothing can pass from one drawing
 * to the next through it.
 */
function showTo(name: 'complete' | 'admin') {
  service.signIn(name);
  const store = createAuthStore();
  const { user_id } = ACCOUNTS[name];
  store.setState({
    authData: { userId: user_id, accessToken: '', refreshToken: '', expiresAt: new Date() },
  });
  return render(
    <AuthProvider store={store}>
      <ChatFeedbackCard message={answer} />
    </AuthProvider>,
  );
}
test('does not show the draft to the next user', async () => {
  const { unmount } = showTo('complete');
  await userEvent.click(await screen.findByRole('button', { name: '填写反馈' }));
  await userEvent.click(screen.getByRole('radio', { name: /^有提升：/ }));
  unmount();
  const next = showTo('admin');
  // Needs no waiting: a draft opens the form in the first render, so a foreign one would already
  // be visible here.
  expect(screen.queryByRole('radio')).toBeNull();
  next.unmount();
  showTo('complete');
  // The first user's draft is still there after the other user's visit, even though it holds a
  // choice and no text.
  expect(screen.getByRole('radio', { name: /^有提升：/ }).getAttribute('aria-checked')).toBe('true');
});
