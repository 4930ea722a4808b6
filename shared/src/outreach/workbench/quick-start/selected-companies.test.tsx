import { act, render, screen, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { currentSession } from '@/core/session/current-session';
import { CreateAssistantButton } from '@/prospects/grouping/joining/CreateAssistantButton';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press } from '@/testing/user';
import { testService } from '../../../../../service/testing';
// Loaded here so that loading does not count towards the test's timeout.
import '../../config/OutreachCoreFieldsV2';
import type { QuickStart } from './create-quick-start';
import { OutreachQuickStartFlow } from './OutreachQuickStartFlow';
import { useQuickStart } from './use-quick-start';

const service = testService({ as: 'complete' });

/** Opens the screen in a new page, as after a reload, which does not close the former page's screen. */
function open() {
  window.dispatchEvent(new Event('pagehide'));
  const rendered: QuickStart[] = [];
  const Screen = () => void rendered.push(useQuickStart({ onCompleted: () => {} }).quickStart);
  const { rerender } = render(<Screen />, { wrapper: ClientStores });
  return {
    quickStart: rendered[0]!,
    now: () => rendered.at(-1)!.store.getState(),
    leaveAndReturn() {
      rerender(<i />);
      rerender(<Screen />);
    },
  };
}
/** Selects companies for a new assistant on another screen. */
async function select(companyIds: number[]) {
  startRouter('/customer');
  const { unmount } = render(<CreateAssistantButton companyIds={companyIds} onClose={() => {}} />);
  await press('新建触达助手');
  unmount();
}
async function openFor(companyIds: number[]) {
  await select(companyIds);
  return open();
}

test('a deselected company stays deselected after a reload, and when the user leaves and returns', async () => {
  await openFor([101, 102, 103]);
  const { quickStart, now } = open();
  expect(now().draft.companyBasicIds).toEqual([101, 102, 103]);
  act(() => quickStart.update({ companyBasicIds: [101, 102] }));
  const reloaded = open();
  const expectTwo = () => expect(reloaded.now().draft.companyBasicIds).toEqual([101, 102]);
  await waitFor(expectTwo);
  reloaded.leaveAndReturn();
  expectTwo();
});

test('selected companies are forgotten when the user leaves without having entered anything, but not in the manual form', async () => {
  const { quickStart, now, leaveAndReturn } = await openFor([101]);
  act(() => quickStart.openForm());
  leaveAndReturn();
  expect(now().draft.companyBasicIds).toEqual([101]);
  act(() => quickStart.closeForm());
  leaveAndReturn();
  expect(now().draft.companyBasicIds).toEqual([]);
});

test('selected companies are not for another user, for whom the window has reloaded', async () => {
  currentSession().userId = 'first';
  await openFor([101]);
  currentSession().userId = 'second';
  expect(open().now().draft.companyBasicIds).toEqual([]);
});

test('leaving and returning during a creation is no edit of its draft', async () => {
  const { quickStart, now, leaveAndReturn } = await openFor([104]);
  act(() => quickStart.update({ targetProfileDescription: '灯具批发商' }));
  void quickStart.submit();
  await waitFor(() => expect(now().job).toBeTruthy());
  leaveAndReturn();
  expect(now()).toMatchObject({ hasUnsubmittedDraft: false, draft: { companyBasicIds: [104] } });
});

test('each way of starting shows that the assistant is limited to selected companies, and can end that', async () => {
  await select([101, 102]);
  render(<OutreachQuickStartFlow onCompleted={() => {}} />, { wrapper: ClientStores });
  // Appears when the user's data is loaded.
  await screen.findByText('推荐 · 已就绪');
  await press('在右侧填写 ›');
  await screen.findByText('现在只触达你选定的潜客');
  await press('收起表单');
  service.faults.add({
    path: '/outreach/agents/config:generate/status',
    body: { data: { status: 'done', draft: { source: 'kb', target_profile_description: '批发商' } } },
  });
  await press('基于「企业档案」生成配置预览');
  await screen.findByRole('button', { name: '已选 2 家潜客 ›' });
  await press('使用全部潜客');
  expect(screen.queryByText('现在只触达你选定的潜客')).toBeNull();
  await press('确认并进入触达计划');
  const sent = await waitFor(() => {
    const [request] = service.sent('POST /outreach/agents/quick-start');
    expect(request).toBeTruthy();
    return request;
  });
  expect(sent).toMatchObject({ company_basic_ids: [], sea_group_ids: [] });
});
