import { useEffect, useLayoutEffect, useState } from 'react';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useScreenFlag } from '@/design/theme';
import { KB_BUILDING_POLL_MS } from '@/knowledge-base/api/task-state';
import { useOnReturn } from '@/platform/use-on-return';
import { useProspectTotal } from '@/prospects/grouping/use-prospect-total';
import { useSeaGroups } from '@/prospects/grouping/use-sea-groups';
import { isUsableAccount } from '../../accounts/account-options';
import { subscribeOutreachAccountsChanged } from '../../accounts/accounts-changed';
import { useSendingAccounts } from '../../accounts/use-sending-accounts';
import { getOutreachQuickStartReadiness } from '../../calls/quick-start';
import type { OutreachEmailAccount } from '../../model/mailbox';
import { useOutreachContext, useOutreachStore } from '../../store';
import { createQuickStart, type QuickStart } from './create-quick-start';
import { keepQuickStart } from './kept-quick-start';
import { resolveQuickStartLayout } from './layout';
import type { QuickStartHost } from './state';
import type { OutreachQuickStartFlowProps } from './props';

const NO_ACCOUNTS: readonly OutreachEmailAccount[] = [];

/** What the user has to begin with. What is known stays while it is read again. */
function useQuickStartSources() {
  const readiness = useReading(['outreach', 'quick-start'], getOutreachQuickStartReadiness);
  const accounts = useSendingAccounts();
  const seaGroups = useSeaGroups();
  const prospects = useProspectTotal({});
  const { retry } = readiness;
  // The profile, the mailbox and the first prospects may have been made on another device.
  useOnReturn(() =>
    Promise.all([readiness, accounts.mailboxes, seaGroups, prospects].map((reading) => reading.retry())),
  );
  // Another mailbox may be the usual one now.
  useEffect(() => subscribeOutreachAccountsChanged(() => void retry()), [retry]);
  const { data } = readiness;
  // Whoever waits here for the company profile is told when it is there.
  useRepeatedly(retry, data?.kb_building ? KB_BUILDING_POLL_MS : null);
  const mailboxes = accounts.mailboxes.data ?? NO_ACCOUNTS;
  return {
    ...accounts,
    readiness,
    seaGroups,
    prospectTotal: prospects.data ?? null,
    countAgain: async () => {
      await Promise.all([seaGroups.retry(), prospects.retry(), retry()]);
    },
    /** Mails could go out. */
    hasMailbox: Boolean(
      data?.default_email_account_id ||
      data?.email_accounts?.some(({ operational }) => operational) ||
      mailboxes.some(isUsableAccount),
    ),
  };
}
export type QuickStartSources = ReturnType<typeof useQuickStartSources>;

type Account = ReturnType<typeof useOutreachStore>;
interface Begun {
  quickStart: QuickStart;
  /** Has the device keep it, too. */
  keepFor: (auth: ReturnType<typeof useAuthStore>) => void;
}
/** What has been begun stays while the user looks elsewhere. */
const kept = new WeakMap<Account, Begun>();

function beginQuickStart(account: Account, host: Omit<QuickStartHost, 'forget' | 'isShown'>): Begun {
  let stopKeeping: (() => void) | undefined;
  const forget = () => {
    kept.delete(account);
    stopKeeping?.();
  };
  const quickStart = createQuickStart({ ...host, forget, isShown: true });
  const begun: Begun = {
    quickStart,
    keepFor: (auth) => {
      stopKeeping ??= keepQuickStart(quickStart, auth, forget)?.stop;
    },
  };
  kept.set(account, begun);
  return begun;
}

/** Whether the user is at work on an assistant that the list does not have yet. */
export function isQuickStartBegun(account: Account): boolean {
  const begun = kept.get(account)?.quickStart.store.getState();
  return begun !== undefined && (begun.isUnsent || begun.isFormOpen || begun.phase !== 'choose');
}

/** Brings a field into view and the keyboard into it, once a section that was folded away is there. */
const showField = (field: string) =>
  requestAnimationFrame(() => {
    const place = document.querySelector(`[data-quick-start] [data-field="${field}"]`);
    place?.scrollIntoView({ block: 'center' });
    place?.querySelector<HTMLElement>('input, textarea')?.focus({ preventScroll: true });
  });

export function useQuickStart({ onCompleted }: Pick<OutreachQuickStartFlowProps, 'onCompleted'>) {
  const auth = useAuthStore();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const userId = useAuthContext((state) => state.authData?.userId);
  const sources = useQuickStartSources();
  const refreshAgents = useOutreachContext((state) => state.refreshAgents);
  const storedTier = useOutreachContext((state) => state.poolTier);
  const layout = useScreenFlag(resolveQuickStartLayout);
  const readiness = sources.readiness.data;
  const mailboxes = sources.mailboxes.data ?? NO_ACCOUNTS;
  const tier = storedTier ?? readiness?.pool_tier ?? null;

  const account = useOutreachStore();
  const host = {
    known: { readiness, mailboxes, tier },
    hasLeft: () => userId !== undefined && auth.getState().authData?.userId !== userId,
    layout,
    refreshAgents,
    onCompleted,
    showField,
  };
  const [{ quickStart, keepFor }] = useState(() => kept.get(account) ?? beginQuickStart(account, host));
  useLayoutEffect(() => quickStart.follow(host));
  // A guest who has begun and signs in takes it along.
  useEffect(() => {
    if (userId) keepFor(auth);
  }, [keepFor, auth, userId]);
  useEffect(() => {
    quickStart.follow({ isShown: true });
    return () => quickStart.follow({ isShown: false });
  }, [quickStart]);
  useEffect(() => quickStart.learn(), [quickStart, readiness, mailboxes, tier]);

  const isLoading = isSignedIn && (sources.readiness.isLoading || sources.mailboxes.isLoading);
  return { quickStart, sources, tier, layout, isLoading };
}
