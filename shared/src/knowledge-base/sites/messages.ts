import { trimmedText } from '@/platform/read-value';
import { KB_MAX_SITES } from '../api/client';
import {
  KB_ERROR_CODE_BUILD_IN_PROGRESS,
  KB_CODE_INVALID_URL,
  KB_CODE_NO_TENANT,
  KB_SITE_ERROR_CODES as CODES,
} from '../api/error-codes';
import type { KbSiteProgress } from '../api/records';
import { recordOrUndefined, type KbApiResult, type KbFailure } from '../api/result';
import { siteHostKey } from '../api/host-key';
import type { KbSiteEvidence } from './props';

/** Messages for web sites that were refused. */

export const KB_SITE_LIMIT_TEXT = `一份企业档案最多 ${KB_MAX_SITES} 个来源站点`;
export const KB_SITE_DUPLICATE_TEXT = '这个站已经在库里了（www 和裸域算同一个站）';
const KB_SITE_UNREACHABLE_TEXT = '这个网址打不开，检查一下是否可访问';
const KB_SITE_VERIFY_UNAVAILABLE_TEXT = '暂时没法完成校验，请稍后再试或联系客服';
const KB_SITE_RATE_LIMIT_TEXT = '加站太频繁，请稍后再试';
const KB_SITE_REJECTED_TEXT = '这个站和库里的站点对不上，换个网址试试，或者提交人工复核';
export const KB_SITE_NETWORK_TEXT = '网络不太好，这次没提交成功，再试一次';
const KB_SITE_FALLBACK_TEXT = '这次没加上，稍后再试一次';
export const KB_SITE_CONFIRM_EXPIRED_TEXT = '这次确认已经失效了，请重新添加一次';
const KB_SITE_CONFIRM_QUOTA_TEXT =
  '这个企业档案已经手动确认过一个站点了，这次不能再手动确认，可以联系客服处理';
const KB_SITE_NOT_OPEN_TEXT = '添加站点暂时还没开放，稍后再试一次';
export const KB_SITE_BUILD_BUSY_TEXT = '正在整理中，等这次整理完成再加站点';
const KB_SITE_NOT_READY_TEXT = '这个企业档案还没准备好，稍后再试一次；一直这样请告诉管理员';
const KB_SITE_NOT_REGISTERED_TEXT = '这个网址还没添加成来源站点，先去「添加来源站点」登记，再回来补充。';
export const KB_URL_INVALID_TEXT = '这个网址不能用，检查一下是不是填完整了';
const KB_SITE_BASELINE_PENDING_TEXT = '资料还在解析，稍后再添加这个站点；也可以先补一份公司介绍。';
const KB_ALL_SITES_FAILED_TEXT = '这些网站都没能加入企业档案，请检查网址';

const SKIP_REASON_TEXT: Record<string, string> = {
  unreachable: '打不开或没有可用内容',
  private_network: '内网地址不能抓取',
  private: '内网地址不能抓取',
  duplicate: '和库里的站是同一个',
  duplicate_site: '和库里的站是同一个',
  limit: KB_SITE_LIMIT_TEXT,
  site_limit: KB_SITE_LIMIT_TEXT,
  different: '和已有站点对不上',
  uncertain: '和已有站点对不上',
  no_evidence: '和已有站点对不上',
  no_baseline_evidence: '和已有站点对不上',
  identity_rejected: '和已有站点对不上',
  needs_confirm: '还需要确认是不是同一家公司',
  needs_confirm_use_add_site: '证据不足，建立企业档案后可在「添加站点」确认这一站',
  verify_unavailable: KB_SITE_VERIFY_UNAVAILABLE_TEXT,
};
const FAILED_CHECK = '这个站没通过检查';
/** Non-ASCII text is a message for the user; anything else is a code. */
const isUserText = (text: string): boolean => /[^\0-\u007F]/.test(text);

export function siteSkipReasonText(reason: string | null | undefined): string | null {
  const text = (reason ?? '').trim();
  if (!text) return null;
  return SKIP_REASON_TEXT[text.toLowerCase()] ?? (isUserText(text) ? text : FAILED_CHECK);
}

function skippedSiteRows(skipped: unknown): { url: string; reason: string }[] {
  const rows = new Map<string, { url: string; reason: string }>();
  for (const { url, reason, message } of Array.isArray(skipped)
    ? (skipped as Partial<KbSiteProgress>[])
    : []) {
    const address = (url ?? '').trim();
    const key = siteHostKey(address) || address;
    if (!key || rows.has(key)) continue;
    const userText = (message ?? '').trim();
    const reasonText = isUserText(userText) ? userText : (siteSkipReasonText(reason) ?? FAILED_CHECK);
    rows.set(key, { url: address, reason: reasonText });
  }
  return [...rows.values()];
}

export function allSitesFailedText(skipped: unknown): string {
  const rows = skippedSiteRows(skipped).map(({ url, reason }) => `${url}（${reason}）`);
  return rows.length ? `${KB_ALL_SITES_FAILED_TEXT}：${rows.join('、')}` : KB_ALL_SITES_FAILED_TEXT;
}

/** The evidence that a site belongs to the same company. */
export function siteEvidenceRows(evidence: unknown): KbSiteEvidence[] {
  if (!Array.isArray(evidence)) return [];
  return evidence.flatMap((entry) => {
    const { from, to, page, quote } = recordOrUndefined(entry) ?? {};
    const row = { page: [from, to, page].map(trimmedText).find(Boolean) ?? '', quote: trimmedText(quote) };
    return row.page && row.quote ? [row] : [];
  });
}

export const isSiteNeedsConfirm = (result: KbApiResult): result is KbFailure =>
  !result.success && result.errorCode === CODES.needsConfirm;

const BY_CODE: Record<number, string> = {
  [CODES.limit]: KB_SITE_LIMIT_TEXT,
  [CODES.duplicate]: KB_SITE_DUPLICATE_TEXT,
  [CODES.unreachable]: KB_SITE_UNREACHABLE_TEXT,
  [CODES.identityRejected]: KB_SITE_REJECTED_TEXT,
  [CODES.needsConfirm]: '这个站还需要确认是不是同一家公司',
  [CODES.verifyUnavailable]: KB_SITE_VERIFY_UNAVAILABLE_TEXT,
  [CODES.baselinePending]: KB_SITE_BASELINE_PENDING_TEXT,
  [CODES.notRegistered]: KB_SITE_NOT_REGISTERED_TEXT,
};
const BY_GENERAL_CODE: Record<number, string> = {
  [KB_ERROR_CODE_BUILD_IN_PROGRESS]: KB_SITE_BUILD_BUSY_TEXT,
  [KB_CODE_INVALID_URL]: KB_URL_INVALID_TEXT,
  [KB_CODE_NO_TENANT]: KB_SITE_NOT_READY_TEXT,
};
/** Checked first: these reasons are more precise than the error code sent with them. */
const BY_REASON: Record<string, string> = {
  confirm_invalid: KB_SITE_CONFIRM_EXPIRED_TEXT,
  confirm_quota: KB_SITE_CONFIRM_QUOTA_TEXT,
  kb_no_binding: '还没有企业档案，请先建立企业档案',
  kb_not_ready: KB_SITE_NOT_READY_TEXT,
};
const BY_NAMED_CODE: Record<string, string> = {
  kb_site_limit: KB_SITE_LIMIT_TEXT,
  kb_site_duplicate: KB_SITE_DUPLICATE_TEXT,
  kb_site_unreachable: KB_SITE_UNREACHABLE_TEXT,
  kb_site_identity_rejected: KB_SITE_REJECTED_TEXT,
  kb_site_verify_unavailable: KB_SITE_VERIFY_UNAVAILABLE_TEXT,
  kb_site_rate_limited: KB_SITE_RATE_LIMIT_TEXT,
};
const BY_STATUS: Record<number, string> = {
  404: KB_SITE_NOT_OPEN_TEXT,
  405: KB_SITE_NOT_OPEN_TEXT,
  409: KB_SITE_DUPLICATE_TEXT,
  403: KB_SITE_REJECTED_TEXT,
  429: KB_SITE_RATE_LIMIT_TEXT,
  503: KB_SITE_VERIFY_UNAVAILABLE_TEXT,
  400: KB_SITE_UNREACHABLE_TEXT,
};

type SiteFailure = Pick<KbFailure, 'status'> &
  Partial<Pick<KbFailure, 'errorCode' | 'reason' | 'details' | 'networkError'>>;

export const siteErrorMessageByCode = (code: number | undefined): string | null => BY_CODE[code ?? 0] ?? null;

/** The message for a site that could not be added. */
export function siteActionErrorMessage({
  status,
  errorCode = 0,
  reason,
  details,
  networkError,
}: SiteFailure): string {
  const word = trimmedText(reason ?? details?.['reason']).toLowerCase();
  return (
    BY_REASON[word] ??
    siteErrorMessageByCode(errorCode) ??
    BY_GENERAL_CODE[errorCode] ??
    BY_NAMED_CODE[word] ??
    BY_STATUS[status] ??
    (networkError ? KB_SITE_NETWORK_TEXT : KB_SITE_FALLBACK_TEXT)
  );
}

const BUILD_BY_CODE: Record<number, string> = {
  [CODES.needsConfirm]: '这个站还需要确认身份：先建立企业档案，再从「添加站点」把它加进来确认一次。',
  [CODES.identityRejected]:
    '这个站和库里的站点对不上，换个网址试试；同一家公司的其他站可以建好企业档案后用「添加站点」加。',
  [CODES.limit]: KB_SITE_LIMIT_TEXT,
  [CODES.duplicate]: KB_SITE_DUPLICATE_TEXT,
  [CODES.unreachable]: KB_SITE_UNREACHABLE_TEXT,
  [CODES.verifyUnavailable]: '暂时没法确认这些站是不是同一家公司，稍后再试一次。',
  [CODES.baselinePending]: KB_SITE_BASELINE_PENDING_TEXT,
  [CODES.notRegistered]: KB_SITE_NOT_REGISTERED_TEXT,
};

/** The message for a build refused because of its sites; null for other reasons. */
export function buildStageSiteErrorMessage({ errorCode = 0, reason }: SiteFailure): string | null {
  const word = trimmedText(reason).toLowerCase();
  if (word === 'duplicate_input') return '有两个网址是同一个站，去掉一个再提交。';
  return BUILD_BY_CODE[word === 'needs_confirm_use_add_site' ? CODES.needsConfirm : errorCode] ?? null;
}
