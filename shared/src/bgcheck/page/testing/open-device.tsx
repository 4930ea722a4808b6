import { render } from '@testing-library/react';
import { vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { AuthProvider, useAuthStore, type AuthContextValue } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import { CustomerProvider, useCustomerStore, type CustomerContextValue } from '@/prospects/store/store';
import { simulateClient } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import { useTaskActions } from '../../records/use-task-actions';
import type { Checks } from '../../state/types';
import { usePageChecks } from '../use-page-checks';

/** The page "客户背调" in one window: its stores, without markup. */
export interface CheckPage {
  auth: StoreApi<AuthContextValue>;
  checks: StoreApi<Checks>;
  prospects: StoreApi<CustomerContextValue>;
  actions: ReturnType<typeof useTaskActions>;
  close: () => void;
}
function openPage(): CheckPage {
  const opened = {} as CheckPage;
  const Page = () => {
    opened.auth = useAuthStore();
    opened.checks = usePageChecks({ offerConversation: () => {}, closeReport: () => {} });
    opened.prospects = useCustomerStore();
    const { reload, checkAgain } = opened.checks.getState();
    opened.actions = useTaskActions(reload, checkAgain);
    return null;
  };
  // Only these, since all stores of the client take longer than everything else.
  const stores = (
    <AuthProvider>
      <AccountScope>
        <CustomerProvider>
          <Page />
        </CustomerProvider>
      </AccountScope>
    </AuthProvider>
  );
  opened.close = render(stores).unmount;
  return opened;
}

/** Opens the client on the user's device, with the page in one or two windows. Requires fake timers. */
export function openDevice() {
  const client = simulateClient();

  let pages = [openPage()];
  /** The index of the page in front. */
  let front = 0;
  const inFront = (): CheckPage => pages[front]!;

  return {
    pages: (): readonly CheckPage[] => pages,
    inFront,
    run: client.run,
    async switchWindow() {
      front = 1 - front;
      pages[front] ??= openPage();
      await vi.advanceTimersByTimeAsync(800);
    },
    closeOtherWindow() {
      for (const page of pages) if (page !== inFront()) page.close();
      [pages, front] = [[inFront()], 0];
    },
    /** Returns by a link, if one is given. */
    async leaveAndReturn(link?: string) {
      inFront().close();
      await vi.advanceTimersByTimeAsync(300);
      if (link) startRouter(link);
      pages[front] = openPage();
      await vi.advanceTimersByTimeAsync(800);
    },
    restartClient: () =>
      client.restart(async () => {
        for (const { checks, close } of pages) {
          // Nothing waits for its running submission any more.
          checks.setState({ confirmSubmitting: false });
          close();
        }
        await vi.advanceTimersByTimeAsync(300);
        [pages, front] = [[openPage()], 0];
        await vi.advanceTimersByTimeAsync(800);
      }),
    close() {
      for (const page of pages) page.close();
      client.stop();
    },
  };
}
