import type { ProspectCompany } from '../../data/company';

/** Whose companies these are; nobody when they belong to several people. */
export function ownerOfBatch(
  companies: readonly ProspectCompany[],
  ids: readonly number[],
): string | undefined {
  const wanted = new Set(ids);
  const owners = new Set(companies.filter(({ id }) => wanted.has(id)).map(({ user_id }) => user_id));
  const [owner, ...others] = [...owners].filter((id) => id !== null && id !== undefined && id !== '');
  return others.length ? undefined : (owner ?? undefined);
}
