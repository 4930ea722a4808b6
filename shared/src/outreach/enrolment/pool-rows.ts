import { companyIds } from './company-ids';
import type { PoolAddRow } from '../model/enrolment';

/** What the service says of companies that were to join a pool. */

type Rows = readonly PoolAddRow[];
const idsWhere = (rows: Rows, fits: (row: PoolAddRow) => boolean): number[] =>
  companyIds(rows.filter(fits).map(({ company_basic_id }) => company_basic_id));

/** Those that were not in the pool before. */
export const newlyEnrolledCompanyIds = (rows: Rows): Set<number> =>
  new Set(idsWhere(rows, ({ action }) => !action || action === 'added' || action === 'moved'));

/** Whose outreach has not begun leaves the pool again, unless it was there before. */
export const rollbackCompanyIds = (failed: readonly number[], newlyEnrolled: ReadonlySet<number>): number[] =>
  failed.filter((id) => newlyEnrolled.has(id));

/** Those that are in the pool now, also from before. */
export const enrollCompanyIdsToStart = (rows: Rows): number[] =>
  idsWhere(rows, ({ action, detail }) => action !== 'rejected' && detail !== 'no_key_contact');

const countWhere = (rows: Rows, fits: (row: PoolAddRow) => boolean) => rows.filter(fits).length;
/** Turned away without a reason, a company lacks a contact too. */
const rejectedNoKeyContactCount = (rows: Rows): number =>
  countWhere(rows, ({ action, detail }) => detail === 'no_key_contact' || (action === 'rejected' && !detail));
const rejectedNoKeyContactEmailCount = (rows: Rows): number =>
  countWhere(rows, ({ detail }) => detail === 'no_key_contact_email');

const IN_OTHER_POOL = 'in_other_pool';
const TOLD_REASONS = ['no_key_contact', 'no_key_contact_email', IN_OTHER_POOL];
/** Who was turned away, by reason; nothing when all may stay. Those that the answer leaves out have not joined. */
export function rejectionNote(rows: Rows, asked: readonly number[] = []): string | undefined {
  const named = new Set(idsWhere(rows, () => true));
  const leftOut = asked.filter((id) => !named.has(id)).length;
  const noContact = rejectedNoKeyContactCount(rows);
  const noEmail = rejectedNoKeyContactEmailCount(rows);
  const elsewhere = countWhere(rows, ({ detail }) => detail === IN_OTHER_POOL);
  /** In the recycle bin, for example. */
  const others = countWhere(
    rows,
    ({ action, detail }) => action === 'rejected' && !!detail && !TOLD_REASONS.includes(detail),
  );
  const parts = [
    noContact > 0 && `${noContact} 家没有关键联系人，未加入触达池`,
    noEmail > 0 && `${noEmail} 家关键联系人没有邮箱（未解锁也算），未加入触达池`,
    elsewhere > 0 && `${elsewhere} 家已在其他触达池，未加入触达池`,
    leftOut + others > 0 && `${leftOut + others} 家未加入触达池`,
  ].filter(Boolean);
  return parts.join('；') || undefined;
}
