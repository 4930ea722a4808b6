/*
 * Shows the open reports and keeps the last ones on screen for a short time after the last tab
 * closes. While tabs are open, the live sheet is drawn and copied into state; once they are gone,
 * the copy is drawn, inert and marked as leaving, until a timer replaces it with the empty sheet.
 */
import { useEffect, useState } from 'react';
import { useScreenFlag } from '@/design/theme';
import { laterPart } from '@/platform/later-part';
import type { useReportSheet } from '@/reports/sheet/use-report-sheet';
import styles from './files.module.css';

const ReportSideSheet = laterPart(
  async () => (await import('@/reports/sheet/ReportSideSheet')).ReportSideSheet,
);
const REPORT_SHEET_EXIT_MS = 180;
const MIN_CARD_WINDOW_WIDTH = 900;

/** The open reports: a card beside the list in wide windows, else a sheet over its right edge. */
export function AnimatedReportSheet({ sheet }: { sheet: ReturnType<typeof useReportSheet>['sheet'] }) {
  const isCard = useScreenFlag(({ width }) => width >= MIN_CARD_WINDOW_WIDTH);
  const isOpen = sheet.tabs.length > 0;
  // The last content stays visible during the closing animation.
  const [lastSheet, setLastSheet] = useState(sheet);
  // Copying during render ends after one extra pass, since both fields then match.
  if (isOpen && (lastSheet.tabs !== sheet.tabs || lastSheet.activeKey !== sheet.activeKey))
    setLastSheet(sheet);
  useEffect(() => {
    if (isOpen) return;
    const timer = setTimeout(() => setLastSheet(sheet), REPORT_SHEET_EXIT_MS);
    // Reopening within the 180 ms cancels the timer, so it cannot replace the copy with the old
    // empty sheet.
    return () => clearTimeout(timer);
  }, [isOpen, sheet]);
  const visibleSheet = isOpen ? sheet : lastSheet;
  if (!visibleSheet.tabs.length) return null;
  return (
    <div
      className={styles['sheet']}
      data-card={isCard || undefined}
      data-leaving={!isOpen || undefined}
      inert={!isOpen}
    >
      <ReportSideSheet {...visibleSheet} presentation={isCard ? 'card' : 'flush'} />
    </div>
  );
}
