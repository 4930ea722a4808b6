import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Toast, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { members } from '../../../../../service/outreach/pool/members';
import type { StoredStep } from '../../../../../service/outreach/records';
import { testService } from '../../../../../service/testing';
import type { OutreachOverviewAction } from './data';
import { resolveOverviewActionEmailBadge } from './action-mail';
import { markStepSent, readResendResult } from './resend';
import { useResend } from './use-resend';

const service = testService({ as: 'complete' });

const readResult = (data: object) => readResendResult({ data, status: 200 });
it('reads the result of a retry', () => {
  expect(readResult({ already_done: true })).toEqual({ isSent: true, message: '已重新发送' });
  expect(readResult({ status: 'sent' })).toEqual({ isSent: true, message: '已重新发送' });
  expect(readResult({ message: '仍然拒收' })).toEqual({ isSent: false, message: '仍然拒收' });
  expect(readResult({})).toEqual({ isSent: false, message: '重新发送失败' });
});

it('shows a resent mail no longer as failed', () => {
  const failed = { step_key: 'a', channel: 'email', state: 'failed', email_status: 'failed' };
  const member = { company_basic_id: 1, overview: { progress: { steps: [failed] } } };
  const detail = markStepSent({ agentId: 1, member }, 'a');
  // The next action needs both.
  expect(detail).toMatchObject({ agentId: 1, member: { company_basic_id: 1 } });
  const [resent] = detail.member.overview?.progress?.steps ?? [];
  expect(resolveOverviewActionEmailBadge(resent!)?.label).toBe('未打开');
});

const hasFailed = ({ status }: StoredStep) => status === 'FAILED';

const press = async () => {
  fireEvent.click(await screen.findByText('重新发送'));
  fireEvent.click(await screen.findByText('确认重发'));
};
const waitUntilClosed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
/** Renders a failed mail's button with its confirmation dialog. `retries` are the requests that the service has received. */
function renderResend(matches: (step: StoredStep) => boolean, shown: OutreachOverviewAction = {}) {
  const member = service.world.get(members).find(({ plan }) => plan?.steps.some(matches))!;
  const { step_key: stepKey } = member.plan!.steps.find(matches)!;
  const workflow = `mission-${member.id}`;
  const retries = () => service.sent(`POST /mission/workflows/${workflow}/steps/${stepKey}/retry`);
  const events = { onSent: vi.fn<(step: string) => void>(), onOutdated: vi.fn<() => void>() };
  const Row = () => {
    const { openDialog, dialog } = useResend(member.agent_id, member.company_basic_id, events);
    return (
      <>
        <button
          type="button"
          onClick={() => openDialog({ workflow_id: workflow, step_key: stepKey, ...shown })}
        >
          重新发送
        </button>
        {dialog}
        <ToastComponent />
      </>
    );
  };
  render(<Row />, { wrapper: ClientStores });
  return { ...events, retries, others: member.plan!.steps.filter((step) => !matches(step)) };
}

it.each([
  ['was lost', { cutAfter: 0 }],
  ['is empty', { afterwards: true, body: { data: null } }],
  ['has a wrapper', { afterwards: true, body: { data: { sent: true } } }],
])('reports a resent mail as sent even if the response %s', async (_, fault) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { onSent, others, retries } = renderResend((step) => hasFailed(step) && !step.fails_again);
  for (const step of others) step.status = 'COMPLETED';
  const path = '/mission/workflows/:id/steps/:step/retry';
  service.faults.add({ path, offline: true, times: 1 });
  fireEvent.click(await screen.findByText('重新发送'));
  fireEvent.click(await screen.findByText('取消'));
  await waitUntilClosed();
  expect(retries()).toEqual([]);
  await press();
  // Another press would send the mail once more.
  await waitUntilClosed();
  expect(await screen.findByText(/网络/)).toBeTruthy();
  service.faults.add({ path, ...fault, times: 1 });
  await press();
  expect(await screen.findByText('已重新发送')).toBeTruthy();
  expect(onSent).toHaveBeenCalledOnce();
});

it('does not report a mail as sent when the retry fails', async () => {
  const { onSent, retries } = renderResend(({ fails_again }) => fails_again === true);
  // The first attempt fails, the second one does not.
  for (const attempt of [1, 2]) {
    await press();
    await waitFor(() => expect(retries()).toHaveLength(attempt));
  }
  await waitFor(() => expect(onSent).toHaveBeenCalled());
  expect(onSent).toHaveBeenCalledTimes(1);
});

it.each([
  ['text', { full_text: '<p>The former text</p>' }],
  ['recipient', { contact_id: 'somebody-else' }],
  ['place in the plan', { step_key: 'removed' }],
])('does not resend a mail whose %s has changed since it was displayed', async (_, shown) => {
  const { onOutdated, retries } = renderResend(hasFailed, shown);
  await press();
  await waitFor(() => expect(onOutdated).toHaveBeenCalled());
  expect(await screen.findByText(/^邮件刚刚被修改，还没有重新发送/)).toBeTruthy();
  expect(retries()).toEqual([]);
});

it("does not resend a mail when the mail's current text cannot be read", async () => {
  const { retries } = renderResend(hasFailed);
  const path = '/agents/:id/outreach-pool/members/:company';
  service.faults.add({ path, method: 'GET', status: 403, times: 1 });
  await press();
  expect(await screen.findByText('没有权限执行此操作')).toBeTruthy();
  service.faults.add({ path, method: 'GET', body: { data: { company_basic_id: 1, overview: null } } });
  await press();
  expect(await screen.findByText(/没有读到最新情况/)).toBeTruthy();
  expect(retries()).toEqual([]);
  service.faults.clear(path);
  act(() => Toast.getState().message?.props?.action?.onPress());
  await waitFor(() => expect(retries()).toHaveLength(1));
});
