import { act, render, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { currentSession } from '@/core/session/current-session';
import { CreateAssistantButton } from '@/prospects/grouping/joining/CreateAssistantButton';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press } from '@/testing/user';
import { testService } from '../../../../../service/testing';
import type { QuickStart } from './create-quick-start';
import { useQuickStart } from './use-quick-start';

testService({ as: 'complete' });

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
/** Opens the screen for companies that the user has selected elsewhere. */
async function openFor(companyIds: number[]) {
  startRouter('/customer');
  const { unmount } = render(<CreateAssistantButton companyIds={companyIds} onClose={() => {}} />);
  await press('新建触达助手');
  unmount();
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

test('selected companies are forgotten when the user leaves without having entered anything', async () => {
  const { now, leaveAndReturn } = await openFor([101]);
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
