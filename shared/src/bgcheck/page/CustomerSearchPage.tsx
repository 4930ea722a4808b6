import { Suspense, useEffect, useState } from 'react';
import { useIsPhone } from '@/design/theme';
import { afterFirstScreen } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { useReportSheet } from '@/reports/sheet/use-report-sheet';
import { isInProgress } from '../rules/active';
import { ChecksProvider, useChecks } from '../state/context';
import { CheckDialogs } from './CheckDialogs';
import { Home } from './Home';
import styles from './page.module.css';
import { SourceDialog } from './SourceDialog';
import { usePageChecks } from './use-page-checks';

const ReportSideSheet = lazyPart(
  async () => (await import('@/reports/sheet/ReportSideSheet')).ReportSideSheet,
);
afterFirstScreen(ReportSideSheet.preload);

/** The page "客户背调", with the panel for reports and chats beside it. */
export default function CustomerSearchPage() {
  const sheet = useReportSheet({ opensPressedCards: true });
  const checks = usePageChecks({
    openConversation: sheet.offerConversation,
    closeReport: sheet.closeReport,
  });
  return (
    <ChecksProvider store={checks}>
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
