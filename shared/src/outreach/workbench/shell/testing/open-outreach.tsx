import { render, type RenderResult } from '@testing-library/react';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import OutreachPage from '../OutreachPage';
// Lazy components: loaded here so that loading does not count towards a test's timeout.
import '../../../config/OutreachConfigSidebar';
import '../../../config/OutreachCoreFieldsV2';
import '../../../config/OutreachTaskConfigForm';
import '../../../results/overview/OutreachProspectOverview';
import '../OutreachProspectSidebar';

/** Opens the outreach page at an address. */
export function openOutreach(address: string): RenderResult {
  startRouter(address);
  return render(<OutreachPage />, { wrapper: ClientStores });
}

/** Leaves the page and returns to it. */
export function reopen({ rerender }: RenderResult): void {
  rerender(<i />);
  rerender(<OutreachPage />);
}
