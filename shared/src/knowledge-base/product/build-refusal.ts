import {
  KB_ERROR_CODE_ALL_SITES_FAILED,
  KB_ERROR_CODE_BINDING_SITE_MISMATCH,
  KB_ERROR_CODE_BUILD_IN_PROGRESS,
  KB_CODE_INVALID_URL,
} from '../api/error-codes';
import { failureText } from '../api/failure-text';
import type { KbFailure } from '../api/result';
import { allSitesFailedText, buildStageSiteErrorMessage, KB_URL_INVALID_TEXT } from '../sites/messages';

/**
 * The text for a refused build from web sites.
 * @param boundUrl the knowledge base's web site; empty if there is none
 */
export function buildErrorMessage(failure: KbFailure, boundUrl: string): string {
  const { errorCode, details } = failure;
  if (errorCode === KB_ERROR_CODE_ALL_SITES_FAILED) return allSitesFailedText(details?.['skipped']);
  if (errorCode === KB_ERROR_CODE_BINDING_SITE_MISMATCH) {
    const serviceUrl = details?.['boundUrl'];
    const siteUrl = (typeof serviceUrl === 'string' && serviceUrl) || boundUrl || '另一个站点';
    return `当前账号已绑定 ${siteUrl}，不能同时整理第二个官网；同一家公司的其他站请用「添加站点」加进来。`;
  }
  const siteError = buildStageSiteErrorMessage(failure);
  if (siteError) return siteError;
  if (errorCode === KB_CODE_INVALID_URL) return KB_URL_INVALID_TEXT;
  const fallback =
    errorCode === KB_ERROR_CODE_BUILD_IN_PROGRESS ? '企业档案正在建立中' : '提交失败，请稍后重试';
  return failureText(failure, fallback) || fallback;
}
