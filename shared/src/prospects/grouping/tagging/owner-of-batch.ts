import { isMissingId } from '@/core/ownership';
import type { ProspectCompany } from '../../data/company';

/** Returns the owner of the companies; undefined if they have several or none is known. */
export function ownerOfBatch(
  companies: readonly ProspectCompany[],
  ids: readonly number[],
): string | null | undefined {
  const selectedIds = new Set(ids);
  const ownerIds = companies.filter(({ id }) => selectedIds.has(id)).map(({ user_id }) => user_id);
  const [owner, ...others] = new Set(ownerIds.filter((id) => !isMissingId(id)));
  return others.length ? undefined : owner;
}
