import type { ProspectCompany } from '../../data/company';

/** Returns the owner of the companies; undefined if they have several. */
export function ownerOfBatch(
  companies: readonly ProspectCompany[],
  ids: readonly number[],
): string | undefined {
  const selectedIds = new Set(ids);
  const owners = new Set(companies.filter(({ id }) => selectedIds.has(id)).map(({ user_id }) => user_id));
  const [owner, ...others] = [...owners].filter((id) => id !== null && id !== undefined && id !== '');
  return others.length ? undefined : (owner ?? undefined);
}
