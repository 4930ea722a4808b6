import { render } from '@testing-library/react';
import { useEffect, type ReactNode } from 'react';
import { vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { AuthProvider, useAuthStore, type AuthContextValue } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import { CreditProvider } from '@/credit/store';
import { CustomerProvider, useCustomerStore, type CustomerContextValue } from '@/prospects/store/store';
import { simulateClient } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import { CompanyRecordList } from '../../records/CompanyRecordList';
import { useTaskActions } from '../../records/use-task-actions';
import { ChecksProvider, useChecks, useChecksStore } from '../../state/context';
import type { Checks } from '../../state/types';
import { CheckDialogs } from '../CheckDialogs';
import { usePageChecks } from '../use-page-checks';

/** The page "客户背调" in one window: its stores, and of its markup only what can appear below the pointer. */
export interface CheckPage {
  auth: StoreApi<AuthContextValue>;
  checks: StoreApi<Checks>;
  prospects: StoreApi<CustomerContextValue>;
  actions: ReturnType<typeof useTaskActions>;
  /** When the open confirmation has appeared, in the time of `performance.now`. */
  askedAt: number;
  /** Shows or hides the markup. */
  show: (isInFront: boolean) => void;
  close: () => void;
}

// Only these, since all stores of the client take longer than everything else.
const Stores = ({ children }: { children: ReactNode }) => (
  <AuthProvider>
    <AccountScope>
      <CustomerProvider>
        <CreditProvider>{children}</CreditProvider>
      </CustomerProvider>
    </AccountScope>
  </AuthProvider>
);

const MAX_RECORDS = 3;
const nothing = () => {};
function Records() {
  const records = useChecks((state) => state.records);
  const { reload, checkAgain } = useChecksStore().getState();
  return (
    <CompanyRecordList
      records={records?.slice(0, MAX_RECORDS) ?? []}
      onOpenReport={nothing}
      onOpenProspect={nothing}
      onOpenChat={nothing}
      onConfirmTask={nothing}
      onDeleteRecord={nothing}
      onCheckAgain={checkAgain}
      onChanged={reload}
    />
  );
}
function openPage(): CheckPage {
  const opened = {} as CheckPage;
  const recordConfirmation = ({ confirmation }: Checks, before: Checks) => {
    if (confirmation && !before.confirmation) opened.askedAt = performance.now();
  };
  const Page = () => {
    const checks = usePageChecks({ offerConversation: () => {}, closeReport: () => {} });
    const { reload, checkAgain } = checks.getState();
    const actions = useTaskActions(reload, checkAgain);
    Object.assign(opened, { auth: useAuthStore(), checks, prospects: useCustomerStore(), actions });
    useEffect(() => checks.subscribe(recordConfirmation), [checks]);
    return null;
  };
  const Markup = () => (
    <ChecksProvider store={opened.checks}>
      <Records />
      <CheckDialogs />
    </ChecksProvider>
  );
  const { rerender, unmount } = render([<Page key="page" />, <Markup key="markup" />], { wrapper: Stores });
  opened.show = (isInFront) => rerender([<Page key="page" />, isInFront && <Markup key="markup" />]);
  opened.close = unmount;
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
      inFront().show(false);
      front = 1 - front;
      if (pages[front]) inFront().show(true);
      else pages[front] = openPage();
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
