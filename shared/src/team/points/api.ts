/*
 * Requests the points data of an organisation: the analytics, one page of the ledger and the
 * export. Lists in the responses pass through field readers built from `record` and `listOf`,
 * which name the expected kind of each field. All three calls build their address from
 * `organizationPath`, and the ledger and the export take the same `LedgerFilter`, so both can be
 * given the same selection.
 */
import { apiCall, readBody, readList, type ApiResult } from '@/core/http';
import { idOrText, listOf, number, record, text } from '@/core/http/read-record';
import { downloadNamedFile } from '@/core/http/download-named-file';
import { EXTENSION_MIME_MAP } from '@/platform/mime';
import { organizationPath } from '../api';

export interface OrgPointsAnalytics {
  balance: {
    available_points: number;
    /** When the organisation's package expires. */
    member_expire_at?: string | null;
    month_consumed_points: number;
    estimated_available_days?: number | null;
  };
  /** Oldest first; months have the form "2026-03". */
  trend: { months: { month: string; consumed_points: number; credited_points: number }[] };
}

/** An entry in the ledger of the organisation's points. */
export interface OrgPointsDetail {
  /** The entry's number. If it is missing, the id identifies the entry. */
  flow_no?: string | null;
  /**
   * May arrive as a number or as text, so compare ids only after bringing them to one form.
   */
  id?: number | string | null;
  created_at?: string | null;
  /** Negative if points were spent. */
  points_change: number;
  member?: { nickname?: string | null; email?: string | null } | null;
  operation_type?: {
    biz_type: number | string;
    /** 25 and 26 mean outreach. */
    biz_group?: number | string | null;
    title?: string | null;
  } | null;
  detail?: {
    title?: string | null;
    remark?: string | null;
    /**
     * Null or missing if no chat belongs to the entry; the table then shows no link.
     */
    chat_id?: number | string | null;
    chat_name?: string | null;
    item_count?: number | null;
  } | null;
}

/**
 * An undefined field does not restrict the ledger. `biz_type` is text here even if an entry
 * carries a number, because the picker works with text values.
 */
export interface LedgerFilter {
  user_id?: string | undefined;
  biz_type?: string | undefined;
}

/**
 * The month is required because the chart uses it both as the key and as the label of its bars.
 */
const readMonths = listOf(
  record<OrgPointsAnalytics['trend']['months'][number]>(
    { month: text, consumed_points: number, credited_points: number },
    { required: ['month'] },
  ),
);
/**
 * Yields a result only if both the balance and a readable list of months are present. The summary
 * takes both apart without further checks, so half a result must not get through.
 */
export const getOrganizationPointsAnalytics = async (id: number): Promise<ApiResult<OrgPointsAnalytics>> =>
  readBody(
    await apiCall<Partial<OrgPointsAnalytics>>(`${organizationPath(id)}/points/analytics`),
    ({ balance, trend }) => {
      const months = readMonths(trend?.months);
      return balance && months ? { balance, trend: { months } } : undefined;
    },
  );

/**
 * No field is marked as required, unlike `month` above, so code that displays an entry has to
 * expect gaps. The nested readers follow the same shape as `OrgPointsDetail` and need a matching
 * line when a field is added there.
 */
const readDetails = listOf(
  record<OrgPointsDetail>({
    id: idOrText,
    flow_no: text,
    created_at: text,
    points_change: number,
    member: record<NonNullable<OrgPointsDetail['member']>>({ nickname: text, email: text }),
    operation_type: record<NonNullable<OrgPointsDetail['operation_type']>>({
      biz_type: idOrText,
      biz_group: idOrText,
      title: text,
    }),
    detail: record<NonNullable<OrgPointsDetail['detail']>>({
      title: text,
      remark: text,
      chat_id: idOrText,
      chat_name: text,
      item_count: number,
    }),
  }),
);
/** One page of the ledger, newest first. */
export const listOrganizationPointsDetails = async (
  id: number,
  query: LedgerFilter & { page: number; page_size: number },
): Promise<ApiResult<{ items: OrgPointsDetail[]; total: number }>> =>
  readList(
    await apiCall<{ items?: unknown; total?: number }>(
      `${organizationPath(id)}/points/details`,
      {},
      { ...query },
    ),
    ({ items, total = 0 }) => ({ items: readDetails(items), total }),
  );

/** Exports all entries that match the filter as a spreadsheet. */
export const exportOrganizationPointsDetails = (id: number, filter: LedgerFilter) =>
  downloadNamedFile(`${organizationPath(id)}/points/details/export`, { ...filter }, EXTENSION_MIME_MAP.xlsx);
