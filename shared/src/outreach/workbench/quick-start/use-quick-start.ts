import { useEffect, useLayoutEffect, useState } from 'react';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { loadedData, useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useScreenFlag } from '@/design/theme';
import { KB_BUILDING_POLL_MS } from '@/knowledge-base/api/task-state';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import { useProspectTotal } from '@/prospects/grouping/use-prospect-total';
import { useSeaGroups } from '@/prospects/grouping/use-sea-groups';
import { isUsableAccount } from '../../accounts/account-options';
import { subscribeOutreachAccountsChanged } from '../../accounts/accounts-changed';
import { useSendingAccounts } from '../../accounts/use-sending-accounts';
import { getOutreachQuickStartReadiness } from '../../calls/quick-start';
import type { OutreachEmailAccount } from '../../model/mailbox';
import { readNewAssistantCompanies, storeNewAssistantCompanies } from '../../new-assistant-companies';
import { useOutreachContext, useOutreachStore } from '../../store';
import { createQuickStart, type QuickStart } from './create-quick-start';
import { persistQuickStart } from './persist-quick-start';
import { resolveQuickStartLayout } from './layout';
import type { QuickStartProps } from './state';
import type { OutreachQuickStartFlowProps } from './props';

const NO_ACCOUNTS: readonly OutreachEmailAccount[] = [];

/** Data for the setup: readiness, mailboxes and prospects. Keeps old data while reloading. */
function useQuickStartSources() {
  const readiness = useReading(['outreach', 'quick-start'], getOutreachQuickStartReadiness);
  const accounts = useSendingAccounts();
  const seaGroups = useSeaGroups();
  const prospects = useProspectTotal({});
  const { retry } = readiness;
  // The user may have added a profile or prospects on another device.
  useOnReturn(() => Promise.all([readiness, seaGroups, prospects].map((reading) => reading.retry())));
  // The default mailbox may have changed.
  useEffect(() => subscribeOutreachAccountsChanged(() => void retry()), [retry]);
  const data = loadedData(readiness);
  // Polls while the company profile is being built.
  useRepeatedly(retry, data?.kb_building ? KB_BUILDING_POLL_MS : null);
  const mailboxes = loadedData(accounts.mailboxes) ?? NO_ACCOUNTS;
  return {
    ...accounts,
    readiness,
    seaGroups,
    prospectTotal: loadedData(prospects) ?? null,
    reloadCounts: async () => {
      await Promise.all([seaGroups.retry(), prospects.retry(), retry()]);
    },
    /** Whether there is a mailbox to send from. */
    hasMailbox: Boolean(
      data?.default_email_account_id ||
      data?.email_accounts?.some(({ operational }) => operational) ||
      mailboxes.some(isUsableAccount),
    ),
  };
}
export type QuickStartSources = ReturnType<typeof useQuickStartSources>;

type OutreachStore = ReturnType<typeof useOutreachStore>;
interface ActiveQuickStart {
  quickStart: QuickStart;
  /** Stores the draft on the device from now on. Called once the user is signed in, since a guest's draft is not stored. */
  startPersisting: (auth: ReturnType<typeof useAuthStore>) => void;
}
/** Running quick starts by user session; they outlive their screen. */
const activeQuickStarts = new WeakMap<OutreachStore, ActiveQuickStart>();

function startQuickStart(
  outreachStore: OutreachStore,
  props: Omit<QuickStartProps, 'discard' | 'isMounted'>,
): ActiveQuickStart {
  let stopPersisting: (() => void) | undefined;
  const discard = () => {
    activeQuickStarts.delete(outreachStore);
    stopPersisting?.();
  };
  const quickStart = createQuickStart({ ...props, discard, isMounted: true });
  const active: ActiveQuickStart = {
    quickStart,
    startPersisting: (auth) => {
      stopPersisting ??= persistQuickStart(quickStart, auth, discard)?.stop;
    },
  };
  activeQuickStarts.set(outreachStore, active);
  return active;
}

/** Whether the user is setting up an assistant that is not in the list yet. */
export function isQuickStartInProgress(outreachStore: OutreachStore): boolean {
  const active = activeQuickStarts.get(outreachStore)?.quickStart.store.getState();
  return (
    active !== undefined && (active.hasUnsubmittedDraft || active.isFormOpen || active.phase !== 'choose')
  );
}

/** Scrolls to a field and focuses it, after a collapsed section has rendered. */
const showField = (field: string) =>
  requestAnimationFrame(() => {
    const element = document.querySelector(`[data-quick-start] [data-field="${field}"]`);
    element?.scrollIntoView({ block: 'center' });
    element?.querySelector<HTMLElement>('input, textarea')?.focus({ preventScroll: true });
  });

export function useQuickStart({ onCompleted }: Pick<OutreachQuickStartFlowProps, 'onCompleted'>) {
  const auth = useAuthStore();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const userId = useAuthContext((state) => state.authData?.userId);
  const sources = useQuickStartSources();
  const refreshAgents = useOutreachContext((state) => state.refreshAgents);
  const storedTier = useOutreachContext((state) => state.poolTier);
  const layout = useScreenFlag(resolveQuickStartLayout);
  const readiness = loadedData(sources.readiness);
  const mailboxes = loadedData(sources.mailboxes) ?? NO_ACCOUNTS;
  const tier = storedTier ?? readiness?.pool_tier ?? null;

  const outreachStore = useOutreachStore();
  const props = {
    userData: { readiness, mailboxes, tier },
    isSignedOut: () => userId !== undefined && auth.getState().authData?.userId !== userId,
    layout,
    refreshAgents,
    onCompleted,
    showField,
  };
  const [{ quickStart, startPersisting }] = useState(
    () => activeQuickStarts.get(outreachStore) ?? startQuickStart(outreachStore, props),
  );
  useLayoutEffect(() => quickStart.updateProps(props));
  useOnReturn(quickStart.offerPendingUndo, EVERY_RETURN);
  useEffect(() => {
    if (userId) startPersisting(auth);
  }, [startPersisting, auth, userId]);
  useEffect(() => {
    quickStart.updateProps({ isMounted: true });
    return () => quickStart.updateProps({ isMounted: false });
  }, [quickStart]);
  useEffect(() => {
    const forgetCompanies = () => storeNewAssistantCompanies([]);
    // A draft contains them: after a reload, the stored ones would bring back those that the user has deselected.
    const stop = quickStart.store.subscribe(({ hasUnsubmittedDraft }) => {
      if (hasUnsubmittedDraft) forgetCompanies();
    });
    quickStart.openFor(readNewAssistantCompanies());
    return () => {
      stop();
      forgetCompanies();
    };
  }, [quickStart]);
  useEffect(() => quickStart.applyLoadedData(), [quickStart, readiness, mailboxes, tier]);

  const isLoading = isSignedIn && (sources.readiness.isLoading || sources.mailboxes.isLoading);
  return { quickStart, sources, tier, layout, isLoading };
}
