import { useEffect, useState } from 'react';
import { useScreenFlag } from '@/design/theme';
import { laterPart } from '@/platform/later-part';
import type { useReportSheet } from '@/reports/sheet/use-report-sheet';
import styles from './files.module.css';

const ReportSideSheet = laterPart(
  async () => (await import('@/reports/sheet/ReportSideSheet')).ReportSideSheet,
);
const REPORT_SHEET_EXIT_MS = 180;
const ROOM_FOR_CARD = 900;

/** The reports that were opened: a card beside the list where there is room, else over its right edge. */
export function AnimatedReportSheet({ sheet }: { sheet: ReturnType<typeof useReportSheet>['sheet'] }) {
  const isCard = useScreenFlag(({ width }) => width >= ROOM_FOR_CARD);
  const isOpen = sheet.tabs.length > 0;
  // On its way out it still shows what it showed.
  const [last, setLast] = useState(sheet);
  if (isOpen && (last.tabs !== sheet.tabs || last.activeKey !== sheet.activeKey)) setLast(sheet);
  useEffect(() => {
    if (isOpen) return;
    const timer = setTimeout(() => setLast(sheet), REPORT_SHEET_EXIT_MS);
    return () => clearTimeout(timer);
  }, [isOpen, sheet]);
  const shown = isOpen ? sheet : last;
  if (!shown.tabs.length) return null;
  return (
    <div
      className={styles['sheet']}
      data-card={isCard || undefined}
      data-leaving={!isOpen || undefined}
      inert={!isOpen}
    >
      <ReportSideSheet {...shown} presentation={isCard ? 'card' : 'flush'} />
    </div>
  );
}
