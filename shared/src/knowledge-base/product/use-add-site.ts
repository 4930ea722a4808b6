import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { addKnowledgeBaseSite } from '../api/client';
import type { KbSite, KbSites } from '../api/records';
import { sameSiteLoose } from '../api/host-key';
import {
  isSiteNeedsConfirm,
  KB_SITE_CONFIRM_EXPIRED_TEXT,
  KB_SITE_DUPLICATE_TEXT,
  KB_SITE_LIMIT_TEXT,
  siteActionErrorMessage,
  siteEvidenceRows,
} from '../sites/messages';
import type { KbAddSiteModalProps } from '../sites/props';

type Dialog = Pick<KbAddSiteModalProps, 'phase' | 'evidence' | 'error'> & {
  /** The site to confirm. */
  confirmation: { url: string; token: string } | null;
};
const INITIAL: Dialog = { phase: 'input', evidence: [], error: null, confirmation: null };

/** Checks an address before it is sent. Returns an error text or null. */
function validate({ sites, maxSites }: KbSites, url: string): string | null {
  if (!url) return '先填一下要加的网址';
  if (sites.some((site) => sameSiteLoose(site.host || site.url, url))) return KB_SITE_DUPLICATE_TEXT;
  return sites.length >= maxSites ? KB_SITE_LIMIT_TEXT : null;
}

/**
 * State of the dialog that adds a web site: address, verification and sometimes a confirmation.
 * @param onChanged called with the added site, or without one if the list of sites has changed elsewhere
 * @param reportError called with each answer other than success, which may arrive after the dialog has disappeared
 */
export function useAddSite(
  siteList: KbSites,
  onClose: () => void,
  onChanged: (added?: KbSite) => void,
  reportError: (error: string) => void,
) {
  const [{ confirmation, ...dialog }, setDialog] = useState(INITIAL);
  const showError = (error: string) => setDialog({ ...INITIAL, error });
  const close = () => {
    setDialog(INITIAL);
    onClose();
  };

  async function send(url: string, token?: string) {
    setDialog({ ...INITIAL, phase: 'verifying' });
    const response = await addKnowledgeBaseSite(url, token);
    if (response.success) {
      showGlobalToast(`已加入 ${response.data.site?.host || url}，点「开始补充」开始抓取`, 'success');
      onChanged(response.data.site);
      return close();
    }
    const confirmToken = response.details?.['confirmToken'];
    if (isSiteNeedsConfirm(response) && typeof confirmToken === 'string' && confirmToken) {
      const evidence = siteEvidenceRows(response.details?.['evidence']);
      reportError(siteActionErrorMessage(response));
      return setDialog({
        phase: 'confirm',
        evidence,
        error: null,
        confirmation: { url, token: confirmToken },
      });
    }
    if (response.conflict) onChanged();
    const { status, errorCode, reason, details } = response;
    if (errorCode === undefined && ![400, 403, 409, 429, 503].includes(status))
      console.warn('[kb-sites] 加站失败，原因未收录', { status, reason, details });
    // The service asks for a confirmation but sends no token: the previous confirmation has expired.
    const isExpired = isSiteNeedsConfirm(response) && !response.reason;
    const error = isExpired ? KB_SITE_CONFIRM_EXPIRED_TEXT : siteActionErrorMessage(response);
    showError(error);
    reportError(error);
  }

  return {
    ...dialog,
    usedSites: siteList.sites.length,
    maxSites: siteList.maxSites,
    /** To be called on opening, because the dialog also disappears without `onClose`. */
    reset: () => setDialog((current) => (current.phase === 'verifying' ? current : INITIAL)),
    onClose: close,
    onSubmit: (address: string) => {
      const url = address.trim();
      const error = validate(siteList, url);
      if (error) showError(error);
      else void send(url);
    },
    onConfirm: () => {
      if (confirmation) void send(confirmation.url, confirmation.token);
      else showError('这个确认已经失效了，请重新添加一次');
    },
  };
}
