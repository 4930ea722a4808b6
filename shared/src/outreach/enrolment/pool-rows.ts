import { toValidIds } from './valid-ids';
import type { PoolAddRow } from '../model/enrolment';

/** Interprets the service's results for companies added to a pool. */

type Rows = readonly PoolAddRow[];
const idsWhere = (rows: Rows, fits: (row: PoolAddRow) => boolean): number[] =>
  toValidIds(rows.filter(fits).map(({ company_basic_id }) => company_basic_id));

/** Companies that were not in the pool before. */
export const newlyEnrolledCompanyIds = (rows: Rows): Set<number> =>
  new Set(idsWhere(rows, ({ action }) => !action || action === 'added' || action === 'moved'));

/** Companies to remove after a failed start: those that were not in the pool before. */
export const rollbackCompanyIds = (failed: readonly number[], newlyEnrolled: ReadonlySet<number>): number[] =>
  failed.filter((id) => newlyEnrolled.has(id));

/** Companies to start: all that are in the pool now, including earlier members. */
export const enrollCompanyIdsToStart = (rows: Rows): number[] =>
  idsWhere(rows, ({ action, detail }) => action !== 'rejected' && detail !== 'no_key_contact');

const countWhere = (rows: Rows, fits: (row: PoolAddRow) => boolean) => rows.filter(fits).length;
/** A rejection without a reason also means that there is no contact. */
const rejectedNoKeyContactCount = (rows: Rows): number =>
  countWhere(rows, ({ action, detail }) => detail === 'no_key_contact' || (action === 'rejected' && !detail));
const rejectedNoKeyContactEmailCount = (rows: Rows): number =>
  countWhere(rows, ({ detail }) => detail === 'no_key_contact_email');

/** Reasons with a text of their own. */
const KNOWN_REASONS = ['no_key_contact', 'no_key_contact_email', 'in_other_pool'];
/**
 * Counts the rejected companies by reason; undefined if there are none. Companies missing from the response count as
 * rejected.
 */
export function rejectionNote(rows: Rows, requestedIds: readonly number[]): string | undefined {
  const listedIds = new Set(idsWhere(rows, () => true));
  const missing = requestedIds.filter((id) => !listedIds.has(id)).length;
  const noContact = rejectedNoKeyContactCount(rows);
  const noEmail = rejectedNoKeyContactEmailCount(rows);
  const elsewhere = countWhere(rows, ({ detail }) => detail === 'in_other_pool');
  /** Other reasons, for example companies in the recycle bin. */
  const others = countWhere(
    rows,
    ({ action, detail }) => action === 'rejected' && !!detail && !KNOWN_REASONS.includes(detail),
  );
  const parts = [
    noContact > 0 && `${noContact} 家没有关键联系人，未加入触达池`,
    noEmail > 0 && `${noEmail} 家关键联系人没有邮箱（未解锁也算），未加入触达池`,
    elsewhere > 0 && `${elsewhere} 家已在其他触达池，未加入触达池`,
    missing + others > 0 && `${missing + others} 家未加入触达池`,
  ].filter(Boolean);
  return parts.join('；') || undefined;
}
