import { ensureExternalUrlScheme } from '@/design/controls/external-link';
import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import type { ProspectCompany, TradePresenceEntry } from '../data/company';

const CARD_SOURCE_ORDER = ['中国', '全球'];

type TradePresence = readonly TradePresenceEntry[] | null | undefined;
interface TradePresenceCardSummary {
  total: number;
}

const findTradePresence = (entries: TradePresence, source: string): TradePresenceEntry | undefined =>
  entries?.find(({ data_source }) => data_source === source);

/** Sums the customs records of the two displayed sources; undefined if neither has data. */
export function getTradePresenceCardSummary(entries: TradePresence): TradePresenceCardSummary | undefined {
  const shown = CARD_SOURCE_ORDER.flatMap((source) => findTradePresence(entries, source) ?? []);
  return shown.length ? { total: shown.reduce((sum, { total }) => sum + (total ?? 0), 0) } : undefined;
}

export const formatTradePresenceDateRange = (
  start: string | null | undefined,
  end: string | null | undefined,
): string =>
  [start, end]
    .map((day) => day?.trim())
    .filter(Boolean)
    .join(' – ') || '-';

export const formatTradePresenceUpdatedAt = (time: string | null | undefined): string | undefined =>
  formatUtcToLocal(time?.trim()) || undefined;

export interface CompanyWebsiteDisplay {
  label: string;
  /** Undefined if there is nothing to open. */
  href?: string;
  unreachable: boolean;
}

const WEBSITE_UNREACHABLE = 'unreachable';

/** Returns the website, or the domain if the website is missing or unreachable. */
export function resolveCompanyWebsiteDisplay(
  website_url: string | null | undefined,
  domain: string | null | undefined,
): CompanyWebsiteDisplay {
  const site = website_url?.trim() ?? '';
  const unreachable = site.toLowerCase() === WEBSITE_UNREACHABLE;
  const label = (unreachable ? '' : site) || (domain?.trim() ?? '');
  return label ? { label, href: ensureExternalUrlScheme(label), unreachable } : { label: '-', unreachable };
}

export interface CompanyGroupLabel {
  label: string;
  /** The label names a pool or a group. */
  grouped: boolean;
}

/** Returns the outreach assistant whose pool contains the company, else its group. */
export function resolveCompanyGroupLabel({ outreach_agent, sea_groups }: ProspectCompany): CompanyGroupLabel {
  const [group] = (sea_groups ?? []).toSorted(
    (a, b) => (a.sort_order ?? 0) - (b.sort_order ?? 0) || a.id - b.id,
  );
  const label = outreach_agent?.name?.trim() || group?.name.trim();
  return label ? { label, grouped: true } : { label: '未分组', grouped: false };
}

/** Translates a prospect type such as "importer" or "Export company". */
export function customerType(prospect_type: string | null | undefined): string {
  const type = prospect_type?.toLowerCase() ?? '';
  if (type.includes('import')) return '进口商';
  return type.includes('export') ? '出口商' : (prospect_type?.trim() ?? '');
}
