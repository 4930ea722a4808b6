/*
 * Shows the points page of an organisation: a summary, the ledger below it and a button that
 * exports the ledger. The filter lives in `Points`, because the ledger displays and changes it
 * while the export sends the same one. Exporting therefore covers what the two pickers select, but
 * not the income or expense choice, which stays inside the ledger.
 */
import { Download } from 'lucide-react';
import { useState } from 'react';
import { MembersSubscription } from '@/credit/subscription/MembersSubscription';
import { Button } from '@/design/controls/button';
import { Page } from '@/design/screen';
import { useToast } from '@/design/theme';
import { saveFileFromArrayBuffer } from '@/platform/files';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { OrganizationOnly } from '../OrganizationOnly';
import { exportOrganizationPointsDetails, type LedgerFilter } from './api';
import { OrgPointsLedger } from './OrgPointsLedger';
import { OrgPointsSummary } from './OrgPointsSummary';

/**
 * A page opened directly has no history to return to, so the team page serves as the way back.
 */
const goBack = () =>
  navigation.canGoBack() ? navigation.goBack() : navigation.navigate(NAVIGATION_ROUTES.TEAM);

/** The organisation's points and their ledger. */
const OrgPointsDetailPage = () => (
  <OrganizationOnly>{(orgId) => <Points key={orgId} orgId={orgId} />}</OrganizationOnly>
);
export default OrgPointsDetailPage;

/**
 * Mounted with the organisation's number as its key, so the filter and the export state start
 * afresh for another organisation.
 */
function Points({ orgId }: { orgId: number }) {
  const toast = useToast();
  const [filter, setFilter] = useState<LedgerFilter>({});
  const [isExporting, setExporting] = useState(false);
  const exportDetails = async () => {
    // Disables the button until the response has been handled, so a second click cannot start a
    // parallel export.
    setExporting(true);
    const response = await exportOrganizationPointsDetails(orgId, filter);
    if (response.error === undefined) {
      // The fallback name applies when the response has none, for example
      // `org_points_details_501.xlsx` for organisation 501.
      const { data, contentType, filename = `org_points_details_${orgId}.xlsx` } = response.data;
      await saveFileFromArrayBuffer({ arrayBuffer: data, mimeType: contentType, filename });
      // Without its status, since a 401 would not be shown: downloads do not open the sign-in dialog.
    } else toast.showErrorNotice({ error: response.error }, { fallback: '导出失败，请稍后重试' });
    setExporting(false);
  };
  return (
    <Page
      wide
      title="积分详情"
      onBack={goBack}
      actions={
        <>
          <MembersSubscription />
          <Button Icon={Download} disabled={isExporting} onClick={() => void exportDetails()}>
            {isExporting ? '导出中...' : '导出明细'}
          </Button>
        </>
      }
    >
      <OrgPointsSummary orgId={orgId} />
      <OrgPointsLedger orgId={orgId} filter={filter} onFilter={setFilter} />
    </Page>
  );
}
