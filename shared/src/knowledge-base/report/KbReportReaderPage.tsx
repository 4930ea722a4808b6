import { useSyncExternalStore } from 'react';
import { subscribeRoute } from '@/routing/navigation';
import { readReportFileIdFromPath } from '@/routing/report-link';
import { SavedReport } from './SavedReport';

/** The screen behind a report's address; the next report gets a fresh one. */
export default function KbReportReaderPage() {
  const fileId = useSyncExternalStore(subscribeRoute, readReportFileIdFromPath);
  return <SavedReport key={fileId} fileId={fileId} />;
}
