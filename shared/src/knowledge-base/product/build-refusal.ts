import {
  KB_ERROR_CODE_ALL_SITES_FAILED,
  KB_ERROR_CODE_BINDING_SITE_MISMATCH,
  KB_ERROR_CODE_BUILD_IN_PROGRESS,
  KB_CODE_INVALID_URL,
} from '../api/error-codes';
import { failureText } from '../api/failure-text';
import type { KbFailure } from '../api/result';
import { allSitesFailedText, buildStageSiteErrorMessage, KB_URL_INVALID_TEXT } from '../sites/messages';

/** Why web sites are not being read. @param boundUrl the web site that the knowledge base has */
export function buildErrorMessage(refusal: KbFailure, boundUrl: string | null | undefined): string {
  const { errorCode, details } = refusal;
  if (errorCode === KB_ERROR_CODE_ALL_SITES_FAILED) return allSitesFailedText(details?.['skipped']);
  if (errorCode === KB_ERROR_CODE_BINDING_SITE_MISMATCH) {
    const told = details?.['boundUrl'];
    const bound = (typeof told === 'string' && told) || boundUrl || '另一个站点';
    return `当前账号已绑定 ${bound}，不能同时整理第二个官网；同一家公司的其他站请用「添加站点」加进来。`;
  }
  const aboutSites = buildStageSiteErrorMessage(refusal);
  if (aboutSites) return aboutSites;
  if (errorCode === KB_CODE_INVALID_URL) return KB_URL_INVALID_TEXT;
  const fallback =
    errorCode === KB_ERROR_CODE_BUILD_IN_PROGRESS ? '企业档案正在建立中' : '提交失败，请稍后重试';
  return failureText(refusal, fallback) || fallback;
}
