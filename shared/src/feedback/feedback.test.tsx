/*
 * Drives the feedback panel and the inline questions through the DOM against a simulated service,
 * and checks both what the user sees and which requests were sent. Failures are injected with
 * `service.faults`; the requests are read back through `service.sent` and `service.requests`. In
 * the first test each step builds on the draft left by the one before, so its order matters.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { feedbacks } from '../../../service/shell/seed';
import { testService } from '../../../service/testing';
import { AuthProvider } from '@/core/auth';
import { Toast } from '@/platform/toast';
import { FeedbackPanel } from './FeedbackPanel';
import { InlineFeedbackPrompt } from './InlineFeedbackPrompt';
import { OutreachConfigFeedbackBar } from './OutreachConfigFeedbackBar';

const service = testService({ as: 'complete' });
const toast = vi.spyOn(Toast, 'show');
// Clearing the toast spy keeps `lastCall` from showing a toast of an earlier test.
beforeEach(() => {
  toast.mockClear();
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
});
const press = (name: string) => fireEvent.click(screen.getByText(name));
const panel = (visible: boolean) => <FeedbackPanel visible={visible} onClose={() => {}} />;
const field = () => screen.getByLabelText<HTMLTextAreaElement>('反馈内容');
/**
 * Looks at the latest toast only. Without one the value is undefined and the assertion fails,
 * which lets `waitFor` try again.
 */
const expectToast = (text: string) =>
  expect(toast.mock.lastCall?.[0]).toMatchObject({ type: 'error', text1: text });
const countRequests = (path: string) => service.requests.filter((request) => request.path === path).length;

test('requires a minimum text, and keeps it until it has been sent', async () => {
  const { rerender, unmount } = render(panel(true));
  const write = (text: string) => fireEvent.change(field(), { target: { value: text } });

  press('体验问题');
  fireEvent.change(screen.getByLabelText('联系方式'), { target: { value: '  ' } });
  // Seven characters with the blanks but four without them, so the limit of five must count the
  // trimmed text.
  write(' 太慢了啊  ');
  press('提交');
  expectToast('请至少写 5 个字，方便我们定位问题');
  write(' 列表太慢了 ');
  // Fails the first submission only. The field must then still hold the text as typed, outer
  // blanks included; the trimmed form appears only in the request.
  service.faults.add({ path: '/feedbacks/entry', times: 1 });
  press('提交');
  await waitFor(() => expectToast('提交失败，请稍后重试'));
  expect(field().value).toBe(' 列表太慢了 ');
  press('提交');
  // Runs before the response arrives. The request therefore carries no contact, and the blank one
  // entered earlier is left out.
  fireEvent.change(screen.getByLabelText('联系方式'), { target: { value: 'wx-1' } });
  await screen.findByText(/^已收到，感谢反馈。/);
  expect(service.sent('POST /feedbacks/entry').at(-1)).toEqual({
    type: '体验问题',
    description: '列表太慢了',
  });

  // Closing and reopening the same instance: the sent text is gone, while the contact and the
  // chosen type stay.
  rerender(panel(false));
  rerender(panel(true));
  expect(field().value).toBe('');
  // Typed while sending.
  expect(screen.getByLabelText<HTMLInputElement>('联系方式').value).toBe('wx-1');
  expect(screen.getByRole('radio', { checked: true }).textContent).toBe('体验问题');

  // Narrow windows unmount the sidebar and the panel.
  write('导出也很慢');
  // Unmounting discards the component's own state, so the draft has to be kept outside it.
  unmount();
  const again = render(panel(true));
  expect(field().value).toBe('导出也很慢');

  press('提交');
  // Replaces the text while the previous one is being sent. The success must not clear this newer
  // draft.
  write('图片打不开');
  await screen.findByText(/^已收到，感谢反馈。/);
  again.rerender(panel(false));
  again.rerender(panel(true));
  expect(field().value).toBe('图片打不开');
});

test('counts feedback once if its first response is lost', async () => {
  render(panel(true));
  fireEvent.change(field(), { target: { value: '导出的表格打不开' } });
  // The service stores the feedback, but its response is cut off. One click then leads to two
  // requests and still one record.
  service.faults.add({ path: '/feedbacks/entry', cutAfter: 0, times: 1 });
  press('提交');
  await screen.findByText(/^已收到，感谢反馈。/);
  expect(service.sent('POST /feedbacks/entry')).toHaveLength(2);
  expect(service.world.get(feedbacks)).toHaveLength(1);
});

describe('a question inside a screen', () => {
  test('waits for a knowledge base, and is reported as shown once a day', async () => {
    render(
      <AuthProvider>
        <OutreachConfigFeedbackBar />
        <OutreachConfigFeedbackBar />
      </AuthProvider>,
    );
    // Both bars show the question, yet they share one overview request and one report.
    expect(await screen.findAllByText('很贴合')).toHaveLength(2);
    expect(countRequests('/kb/overview')).toBe(1);
    expect(service.sent('POST /feedbacks/product/shown')).toEqual([{ scene: 'outreach_config' }]);
  });

  const onDone = vi.fn();
  // `void` matters: `mockClear` returns the mock, and Vitest would call a function returned from
  // `beforeEach` as a cleanup, adding a call to `onDone`.
  beforeEach(() => void onDone.mockClear());
  const question = (autoHideMs?: number) => (
    <InlineFeedbackPrompt
      {...(autoHideMs && { autoHideMs })}
      scene="kb_search_gap"
      source="kb_search_gap"
      question="这次没搜到？"
      options={[
        { key: 'yes', label: '是', rating: 5, tags: ['gap'] },
        { key: 'no', label: '不是', rating: 1 },
        { key: 'odd', label: '说不清', rating: 2 },
      ]}
      followUpKeys={['no', 'odd']}
      followUpTags={[{ label: '不准', value: 'wrong' }]}
      onDone={onDone}
    />
  );

  test('sends reasons only with their own answer', async () => {
    render(question());
    // This answer is in `followUpKeys`, so it opens the reasons instead of being sent at once, as
    // "是" is.
    fireEvent.click(await screen.findByText('不是'));
    press('不准');
    fireEvent.change(screen.getByRole('textbox'), { target: { value: '型号不对' } });
    press('返回');
    press('说不清');
    // The same tag was ticked under the other answer and must not carry over.
    expect(screen.getByRole('checkbox').getAttribute('aria-checked')).toBe('false');
    press('返回');
    service.faults.add({ path: '/feedbacks/product', times: 1 });
    press('是');
    await waitFor(() => expect(toast).toHaveBeenCalled());
    expect(onDone).not.toHaveBeenCalled();
    // Two clicks in a row make one request. With the failed attempt above that gives two in all.
    press('是');
    press('是');
    await screen.findByText('已收到，感谢反馈。');
    expect(onDone).toHaveBeenCalledTimes(1);
    const sent = service.sent('POST /feedbacks/product');
    expect(sent).toHaveLength(2);
    // Neither the tag "wrong" nor the text typed under "不是" is sent with this answer.
    expect(sent[1]).toEqual({
      source: 'kb_search_gap',
      scene: 'kb_search_gap',
      rating: 5,
      tags: ['gap'],
      kb_used: true,
    });
  });

  test('closes automatically after a timeout, or when dismissed', async () => {
    const { unmount } = render(question(200));
    await screen.findByText('不是');
    await waitFor(() => expect(screen.queryByText('不是')).toBeNull());
    unmount();
    const written = render(question(200));
    fireEvent.click(await screen.findByText('不是'));
    fireEvent.change(screen.getByRole('textbox'), { target: { value: '型号不对' } });
    // Waits longer than the 200 ms limit: a question with an open follow-up must not close and
    // lose the text.
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('型号不对');
    press('提交反馈');
    await screen.findByText('已收到，感谢反馈。');
    await waitFor(() => expect(screen.queryByText('已收到，感谢反馈。')).toBeNull());
    written.unmount();
    render(question());
    await screen.findByText('不是');
    fireEvent.click(screen.getByLabelText('关闭反馈'));
    expect(screen.queryByText('不是')).toBeNull();
    // The count covers the whole test, so closing by timeout must not have been reported as a
    // dismissal.
    await waitFor(() => expect(service.sent('POST /feedbacks/product/dismiss')).toHaveLength(1));
  });
});
