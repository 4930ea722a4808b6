import type { StoreApi } from 'zustand';
import type { CustomerContextValue } from '@/prospects/store/store';
import { getBackgroundCheckUpload } from '../api';
import { classifyProspectBackground } from '../rules/prospects';

/** The rows of an upload that were handed in, also by another window or a phone. */
export async function readSubmittedRows(uploadId: string): Promise<ReadonlySet<number>> {
  const now = await getBackgroundCheckUpload(uploadId);
  return new Set(now.error === undefined ? now.data.submitted_row_nos : []);
}

/** Of these customers, those whose checks have begun: perhaps in another window, or by a submission whose answer was lost. */
export async function readBegun(
  prospects: StoreApi<CustomerContextValue>,
  ids: readonly number[],
): Promise<ReadonlySet<number>> {
  const { refreshSpecificCompany } = prospects.getState();
  const now = await Promise.all(ids.map((id) => refreshSpecificCompany(id)));
  return new Set(
    now.flatMap((company) =>
      company && classifyProspectBackground(company) !== 'unchecked' ? [company.id] : [],
    ),
  );
}
