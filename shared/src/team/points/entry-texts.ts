/*
 * Turns the raw fields of a ledger entry into the texts of the table. `getPointsDetailColumnText`
 * first decides which kind of entry it has and then picks the text for that kind. Blank values
 * count as missing throughout, because texts are trimmed before each fallback.
 */
import { formatNumber } from '../member-quota';
import type { OrgPointsDetail } from './api';

const OUTREACH_POINTS_BIZ_GROUPS: readonly number[] = [25, 26];
const COMPANY = '触达公司：';
const IMPORT = '批量导入';

/** "+1,200", "-35", "0". */
export const formatPointsChange = (points: number): string =>
  `${Math.round(points) > 0 ? '+' : ''}${formatNumber(points)}`;

export const getPointsDetailMemberDisplayName = ({ member }: Pick<OrgPointsDetail, 'member'>): string =>
  member?.nickname?.trim() || member?.email?.trim() || '未命名成员';

/** Extracts the company from the title of an outreach entry, which has the form "触达 … 消耗". */
function formatOutreachCompanyDetail(title: string | null | undefined): string {
  // A title that already has the prefix is returned as it is; the pattern would not match
  // "触达公司：Bosch" and would lose the name. "触达 Nordic Tools AB 消耗" gives "Nordic Tools AB", while
  // "触达 消耗" leaves only a space and ends as "--".
  const text = title?.trim() ?? '';
  if (text.startsWith(COMPANY)) return text;
  const name = /^触达(.*)消耗$/s.exec(text)?.[1]?.trim();
  return COMPANY + (name || '--');
}

type Entry = Pick<OrgPointsDetail, 'operation_type' | 'detail'>;
/**
 * The group may be text, so "25" is converted before the comparison. A missing group becomes
 * `NaN`, and null becomes 0; neither is in the list.
 */
const isOutreachPointsDetail = ({ operation_type }: Entry): boolean =>
  OUTREACH_POINTS_BIZ_GROUPS.includes(Number(operation_type?.biz_group));
/**
 * Either text is enough, so an import is recognised by its remark even under another title.
 */
const isProspectImportPointsDetail = ({ operation_type, detail }: Entry): boolean =>
  [operation_type?.title, detail?.remark].some((text) => text?.trim().startsWith(IMPORT));
const getPointsDetailSubtitle = ({ detail }: Entry): string => `对话：${detail?.chat_name?.trim() || '--'}`;

/** The purpose of the points: a company, an import or a chat. */
export function getPointsDetailColumnText(entry: Entry): string {
  const { detail } = entry;
  // Checked before the import, so an outreach entry shows its company whatever its remark says.
  if (isOutreachPointsDetail(entry)) return formatOutreachCompanyDetail(detail?.title);
  if (isProspectImportPointsDetail(entry)) return detail?.remark?.trim() || detail?.title?.trim() || '--';
  return getPointsDetailSubtitle(entry);
}

/** The number of items paid for, if known. */
export function getPointsDetailItemCount({ detail }: Pick<OrgPointsDetail, 'detail'>): number | undefined {
  const count = detail?.item_count;
  // Rejects negative and non-finite numbers and rounds the rest: 3.6 becomes 4, -1 becomes
  // `undefined`, and 0 stays 0.
  return typeof count === 'number' && Number.isFinite(count) && count >= 0 ? Math.round(count) : undefined;
}
