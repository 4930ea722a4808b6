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
  const panel = useReportSheet({ opensPressedCards: true });
  const checks = usePageChecks({
    offerConversation: panel.offerConversation,
    closeReport: panel.closeReport,
  });
  return (
    <ChecksProvider store={checks}>
      <Frame panel={panel} />
    </ChecksProvider>
  );
}

type Panel = ReturnType<typeof useReportSheet>;

function Frame({ panel }: { panel: Panel }) {
  const isPhone = useIsPhone();
  useBusyConversations(panel);
  const isOpen = panel.sheet.tabs.length > 0;
  const isSplit = isOpen && !isPhone;
  // The panel stays mounted after closing, to keep its width.
  const [wasOpened, setOpened] = useState(isOpen);
  if (isOpen && !wasOpened) setOpened(true);
  return (
    <div className={styles.frame} data-split={isSplit || undefined}>
      <Home
        openReport={panel.openReport}
        openConversation={panel.openConversation}
        openCompany={panel.openCompany}
      />
      {wasOpened ? (
        <Suspense fallback={<aside className={styles.coming} />}>
          <ReportSideSheet {...panel.sheet} presentation={isSplit ? 'card' : 'flush'} />
        </Suspense>
      ) : null}
      <SourceDialog />
      <CheckDialogs />
    </div>
  );
}

/** Marks the open chats whose checks are in progress. */
function useBusyConversations({ sheet, markBusy }: Panel): void {
  const records = useChecks((state) => state.records);
  const { tabs } = sheet;
  // Also after a change of the tabs, since a new one is not marked yet.
  useEffect(() => {
    const busy = new Set(records?.filter(isInProgress).map(({ chat_id }) => chat_id));
    markBusy((chatId) => busy.has(chatId));
  }, [records, tabs, markBusy]);
}
