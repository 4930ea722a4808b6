import { useSyncExternalStore } from 'react';
import { subscribeRoute } from '@/routing/navigation';
import { readReportFileIdFromPath } from '@/routing/report-link';
import { SavedReport } from './SavedReport';

/** Shows the report that the address names. The key gives each report its own state. */
export default function KbReportReaderPage() {
  const fileId = useSyncExternalStore(subscribeRoute, readReportFileIdFromPath);
  return <SavedReport key={fileId} fileId={fileId} />;
}
