import { Suspense, useEffect, useState } from 'react';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useIsPhone } from '@/design/theme';
import { afterFirstScreen } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { useCustomerStore } from '@/prospects/store/store';
import { useReportSheet } from '@/reports/sheet/use-report-sheet';
import { readPageQuery } from '@/routing/web-path';
import { isInProgress } from '../rules/active';
import { createChecks } from '../state/checks';
import { ChecksProvider, useChecks } from '../state/context';
import { persistInput } from '../state/persist-input';
import { CheckDialogs } from './CheckDialogs';
import { Home } from './Home';
import styles from './page.module.css';
import { SourceDialog } from './SourceDialog';

const ReportSideSheet = lazyPart(
  async () => (await import('@/reports/sheet/ReportSideSheet')).ReportSideSheet,
);
afterFirstScreen(ReportSideSheet.preload);

/** The company named in the address. */
const companyFromAddress = (): string =>
  ['company', 'domain'].map((key) => readPageQuery(key)?.trim()).find(Boolean) ?? '';

/** The page "客户背调", with the panel for reports and chats beside it. */
export default function CustomerSearchPage() {
  const auth = useAuthStore();
  const prospects = useCustomerStore();
  const sheet = useReportSheet({ opensPressedCards: true });
  const [checks] = useState(() =>
    createChecks(
      {
        userId: () => auth.getState().authData?.userId ?? null,
        isSignedIn: () => auth.getState().isAuthenticated,
        prospects,
        openConversation: sheet.offerConversation,
        closeReport: sheet.closeReport,
      },
      companyFromAddress(),
    ),
  );
  const isGuest = useAuthContext(({ authData, loading }) => !authData && !loading);
  // Restarts when a guest signs in, since nothing could be loaded before.
  useEffect(() => checks.start(), [checks, isGuest]);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  useEffect(() => persistInput(checks.store, userId), [checks, userId]);
  return (
    <ChecksProvider store={checks.store}>
      <Frame sheet={sheet} />
    </ChecksProvider>
  );
}

type Sheet = ReturnType<typeof useReportSheet>;

function Frame({ sheet }: { sheet: Sheet }) {
  const isPhone = useIsPhone();
  useBusyConversations(sheet);
  const isOpen = sheet.sheet.tabs.length > 0;
  const isSplit = isOpen && !isPhone;
  // The panel stays mounted after closing, to keep its width.
  const [wasOpened, setOpened] = useState(isOpen);
  if (isOpen && !wasOpened) setOpened(true);
  return (
    <div className={styles.frame} data-split={isSplit || undefined}>
      <Home
        openReport={sheet.openReport}
        openConversation={sheet.openConversation}
        openCompany={sheet.openCompany}
      />
      {wasOpened ? (
        <Suspense fallback={<aside className={styles.coming} />}>
          <ReportSideSheet {...sheet.sheet} presentation={isSplit ? 'card' : 'flush'} />
        </Suspense>
      ) : null}
      <SourceDialog />
      <CheckDialogs />
    </div>
  );
}

/** Marks the open chats whose checks are in progress. */
function useBusyConversations({ sheet, markBusy }: Sheet): void {
  const records = useChecks((state) => state.records);
  const { tabs } = sheet;
  useEffect(() => {
    const busy = new Set(records?.filter(isInProgress).map(({ chat_id }) => chat_id));
    markBusy((chatId) => busy.has(chatId));
  }, [records, tabs, markBusy]);
}
