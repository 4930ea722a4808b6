import { render } from '@testing-library/react';
import { vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { AuthProvider, useAuthStore, type AuthContextValue } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import { CustomerProvider, useCustomerStore, type CustomerContextValue } from '@/prospects/store/store';
import { separateWindows, SimulatedWindow } from '@/testing/simulation/windows';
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
  /** Stands for the whole client: once it is closed, it receives no responses and sends nothing more. */
  let client = new SimulatedWindow();
  const { fetch: send } = globalThis;
  // Also for requests of effects, which React runs outside `client.run`.
  globalThis.fetch = (...request) => client.fetch(() => send(...request));
  const mergeWindows = separateWindows();

  let pages = [openPage()];
  /** The index of the page in front. */
  let front = 0;
  const inFront = (): CheckPage => pages[front]!;

  return {
    pages: (): readonly CheckPage[] => pages,
    inFront,
    /** Does something that ends when the client is closed. */
    run: (work: () => unknown): void => void client.run(work),
    async switchWindow() {
      front = 1 - front;
      pages[front] ??= openPage();
      await vi.advanceTimersByTimeAsync(800);
    },
    closeOtherWindow() {
      for (const page of pages) if (page !== inFront()) page.close();
      [pages, front] = [[inFront()], 0];
    },
    async leaveAndReturn() {
      inFront().close();
      await vi.advanceTimersByTimeAsync(300);
      pages[front] = openPage();
      await vi.advanceTimersByTimeAsync(800);
    },
    async restartClient() {
      client.close();
      client = new SimulatedWindow();
      for (const { checks, close } of pages) {
        // Nothing waits for its running submission any more.
        checks.setState({ confirmSubmitting: false });
        close();
      }
      await vi.advanceTimersByTimeAsync(300);
      [pages, front] = [[openPage()], 0];
      await vi.advanceTimersByTimeAsync(800);
    },
    close() {
      for (const page of pages) page.close();
      mergeWindows();
    },
  };
}
