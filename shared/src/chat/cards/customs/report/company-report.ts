import { readUtc } from '@/platform/time';

/** Customs and register data of one company, as the service sends it. Any field may be missing. */
export interface TendataCompanyReport {
  query_company_name?: string | null;
  updated_at?: string | null;
  basic_info?: TendataBasicInfo | null;
  contacts?: TendataContact[] | null;
  trade_data?: TendataTrade[] | null;
}
export interface TendataBasicInfo {
  name?: string | null;
  localName?: string | null;
  businessAddress?: string | null;
  country?: string | null;
  industry?: string | null;
  status?: string | null;
  incorporationDate?: string | null;
  website?: string | null;
  taxNo?: string | null;
  europeanVatNo?: string | null;
  businessDesc?: string | null;
  contactMethods?: { type?: string; value?: string | null }[] | null;
  totalImportTrades?: number | null;
  totalExportTrades?: number | null;
}
export interface TendataContact {
  id?: string | number;
  name?: string | null;
  status?: string | null;
  positionTag?: string | null;
  position?: string | null;
  email?: string | null;
  location?: string | null;
}
export interface TendataTrade {
  id?: string | number;
  catalog?: string;
  date?: string | null;
  sumOfUsd?: number | string | null;
  goodsDesc?: string[] | null;
  hsCode?: string[] | null;
  quantity?: number | string | null;
  quantityUnit?: string | null;
  exporter?: string | null;
  portOfDeparture?: string | null;
  portOfArrival?: string | null;
}

/** Formats a date as "2024/3/5"; returns other texts unchanged. */
export function formatReportDate(text: string | null | undefined): string {
  // Some dates are only a year or a month; adding a day would be wrong.
  if (!text || /^\d{4}(-\d{2})?$/.test(text)) return text ?? '';
  // A date without a time is a local date, not midnight UTC.
  const day = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text);
  const moment = day ? new Date(Number(day[1]), Number(day[2]) - 1, Number(day[3])) : new Date(text);
  return Number.isNaN(moment.getTime()) ? text : moment.toLocaleDateString('zh-CN');
}
/** Formats a time as "2024/3/5 09:02:00" in local time. */
export const formatReportTime = (text: string | null | undefined): string =>
  readUtc(text)?.toLocaleString('zh-CN', { hour12: false }) ?? text ?? '';

/** Returns the rows of the basic information that have a value. */
export function getBasicInfoRows(info: TendataBasicInfo): [label: string, value: string][] {
  const rows: [string, string | null | undefined][] = [
    ['公司名称', info.name || info.localName],
    ['业务地址', info.businessAddress],
    ['国家', info.country],
    ['行业', info.industry],
    ['状态', info.status],
    ['成立日期', formatReportDate(info.incorporationDate)],
    ['网站', info.website],
    ['税号', info.taxNo],
    ['欧盟VAT号', info.europeanVatNo],
  ];
  // Registers also send numbers, and 0 is a value.
  return rows.flatMap(([label, value]) => ((value ?? '') === '' ? [] : [[label, String(value)]]));
}

/** Returns telephone or fax numbers; other contact methods are not shown. */
export const getPhoneOrFaxNumbers = (
  info: TendataBasicInfo | null | undefined,
  type: 'phone' | 'fax',
): string[] =>
  (info?.contactMethods ?? []).flatMap((method) =>
    method.type === type && method.value ? [method.value] : [],
  );
