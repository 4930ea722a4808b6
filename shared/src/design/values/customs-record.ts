import { formatCount } from '@/platform/format-count';
import { normalizeRecordSizeList } from './record-sizes';

/** Formats customs records (Tendata) for tables and cards. */

export const EMPTY = '-';
/** The position of the customs action in a message: after any text. */
export const TENDATA_ACTION_INDEX = 99999;

const UNKNOWN_COMPANY = '该公司';
type Loose = string | number | null | undefined;

/** The fields of a customs record that are used here. */
interface CustomsPlaces {
  placeOfDestinationCn?: string | null;
  countryOfDestination?: string | null;
  placeOfOriginCn?: string | null;
  countryOfOrigin?: string | null;
}
interface CustomsAction {
  record: readonly unknown[];
  record_size?: readonly number[];
  company_name?: string;
}

export function normalizeStringOrNull(value: unknown): string | null {
  if (value === null || value === undefined) return null;
  // oxlint-disable-next-line typescript/no-base-to-string -- the service sends strings and numbers
  return String(value).trim() || null;
}

export function normalizeStringArrayOrNull(value: unknown): string[] | null {
  if (!Array.isArray(value)) return null;
  const texts = value.map(normalizeStringOrNull).filter((text) => text !== null);
  return texts.length ? texts : null;
}

export function normalizeNullableNumberOrString(value: unknown): number | string | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  return normalizeStringOrNull(value);
}

/** The number of records of each search round; records without sizes count as one round. */
export function normalizeTendataRecordSize(records: readonly unknown[], recordSize: unknown): number[] {
  const sizes = normalizeRecordSizeList(recordSize);
  if (sizes.length) return sizes;
  return records.length ? [records.length] : [];
}

export function resolveTendataCompanyName({ company_name, record }: CustomsAction): string {
  const first = record[0] as { importer?: unknown; exporter?: unknown } | null | undefined;
  return (
    normalizeStringOrNull(company_name) ??
    normalizeStringOrNull(first?.importer) ??
    normalizeStringOrNull(first?.exporter) ??
    UNKNOWN_COMPANY
  );
}

export const getTendataTotalCount = ({ record }: CustomsAction): number => record.length;

const textOrDash = (value: Loose): string => normalizeStringOrNull(value) ?? EMPTY;
export const formatTendataDate = textOrDash;
export const formatTendataText = textOrDash;
export const formatTendataArrayField = (values: readonly string[] | null | undefined): string =>
  values?.length ? values.join(', ') : EMPTY;

export function formatTendataNullableNumber(value: Loose): string {
  const parsed = normalizeNullableNumberOrString(value);
  if (parsed === null) return EMPTY;
  const number = Number(parsed);
  return Number.isFinite(number) ? formatCount(number) : String(parsed);
}

export function formatTendataNumberWithUnit(value: Loose, unit?: string | null): string {
  const number = formatTendataNullableNumber(value);
  const known = number === EMPTY ? '' : unit?.trim();
  return known ? `${number} ${known}` : number;
}
export const formatTendataWeightKg = (value: Loose): string => formatTendataNumberWithUnit(value, 'KG');

export function formatTendataAmount(value: Loose): string {
  const number = formatTendataNullableNumber(value);
  return number === EMPTY ? EMPTY : `$${number}`;
}

export const getTendataProcurementLocation = (record: CustomsPlaces): string =>
  textOrDash(normalizeStringOrNull(record.placeOfDestinationCn) ?? record.countryOfDestination);
export const getTendataExportLocation = (record: CustomsPlaces): string =>
  textOrDash(normalizeStringOrNull(record.placeOfOriginCn) ?? record.countryOfOrigin);
