import type { KbSite, KbSiteProgress } from '../api/records';
import type { KbTone } from '../kit';
import { sameSiteLoose } from '../api/host-key';
import { siteSkipReasonText } from './messages';

interface SiteStatus {
  label: string;
  tone: KbTone;
  hint: string | null;
}

export const siteTitle = ({ host, url }: Pick<KbSite, 'host' | 'url'>): string => host?.trim() || url.trim();

export const findSiteProgress = (
  { host, url }: Pick<KbSite, 'host' | 'url'>,
  progress: readonly KbSiteProgress[] | null | undefined,
): KbSiteProgress | undefined => progress?.find((entry) => sameSiteLoose(entry.url, host || url));

const RETRY = '可以稍后重试';

/** A site's status in the latest build, else its stored one. */
export function siteStatusView(
  { status, lastCrawledAt }: Partial<Pick<KbSite, 'status' | 'lastCrawledAt'>>,
  progress?: KbSiteProgress | null,
): SiteStatus {
  const { used, allocated, reason } = progress ?? {};
  const allocation = typeof allocated === 'number' ? `本轮分配 ${allocated}` : null;
  const fetched = typeof used === 'number' ? `已抓 ${used}` : null;
  switch (progress?.status?.toLowerCase()) {
    case 'failed':
      return { label: '抓取失败', tone: 'danger', hint: siteSkipReasonText(reason) ?? RETRY };
    case 'skipped':
      return { label: '已跳过', tone: 'warning', hint: siteSkipReasonText(reason) };
    case 'running':
      return { label: fetched ?? '抓取中', tone: 'brand', hint: allocation };
    case 'pending':
      return { label: '待抓取', tone: 'neutral', hint: allocation };
    case 'done':
      return { label: fetched ?? '已完成', tone: 'success', hint: allocation };
    default:
  }
  if (status?.toLowerCase() === 'failed') return { label: '抓取失败', tone: 'danger', hint: RETRY };
  return lastCrawledAt?.trim()
    ? { label: '已抓取', tone: 'success', hint: null }
    : { label: '待抓取', tone: 'neutral', hint: null };
}

/** The badge of a site that was confirmed to belong to the user's company. */
export function siteIdentityView(verdict: string | null | undefined): { label: string; tone: KbTone } | null {
  switch (verdict?.toLowerCase()) {
    case 'verified':
      return { label: '已验证', tone: 'success' };
    case 'user_confirmed':
      return { label: '用户确认', tone: 'brand' };
    default:
      return null;
  }
}

const SOURCE_STATUS_LABELS: Record<string, { label: string; tone: KbTone }> = {
  saved: { label: '已收录', tone: 'success' },
  ok: { label: '已收录', tone: 'success' },
  partial: { label: '部分收录', tone: 'warning' },
  blocked: { label: '未能收录', tone: 'danger' },
  error: { label: '未能收录', tone: 'danger' },
  unsupported: { label: '暂不支持', tone: 'neutral' },
  pending: { label: '待收录', tone: 'neutral' },
};
/** The status of a source file in the file library. */
export const sourceStatus = (status: string | null | undefined): { label: string; tone: KbTone } =>
  SOURCE_STATUS_LABELS[status ?? ''] ?? { label: status || '未知', tone: 'neutral' };
