import { useState } from 'react';
import { isResponseLost } from '@/core/http/lost-response';
import { showGlobalToast } from '@/design/theme';
import { addKnowledgeBaseSite, getKnowledgeBaseSites } from '../api/client';
import type { KbSite, KbSites } from '../api/records';
import { sameSiteLoose } from '../sites/host-key';
import {
  isSiteNeedsConfirm,
  KB_SITE_CONFIRM_EXPIRED_TEXT,
  KB_SITE_DUPLICATE_TEXT,
  KB_SITE_LIMIT_TEXT,
  siteActionErrorMessage,
  siteEvidenceRows,
} from '../sites/messages';
import type { KbAddSiteModalProps } from '../sites/props';

type Dialog = Required<Pick<KbAddSiteModalProps, 'phase' | 'evidence' | 'error'>> & {
  /** What the user's confirmation is about. */
  asked: { url: string; token: string } | null;
};
const START: Dialog = { phase: 'input', evidence: [], error: null, asked: null };

/** Why it need not even be sent. */
function objection({ sites, maxSites }: KbSites, url: string): string | null {
  if (!url) return '先填一下要加的网址';
  if (sites.some((site) => sameSiteLoose(site.host || site.url, url))) return KB_SITE_DUPLICATE_TEXT;
  return sites.length >= maxSites ? KB_SITE_LIMIT_TEXT : null;
}

/** The site may be there although the answer was lost. It was not before: then it would not have been sent. */
async function add(url: string, token?: string) {
  const answer = await addKnowledgeBaseSite(url, token);
  if (!isResponseLost(answer)) return answer;
  const now = await getKnowledgeBaseSites();
  const site = now.success && now.data.sites.find((one) => sameSiteLoose(one.host || one.url, url));
  return site ? { success: true as const, status: 200, data: { site } } : answer;
}

/**
 * The dialog that adds a web site: an address, the service's check, sometimes a question.
 * @param onChanged hears of a site that was added, and without one that the list is another than was known
 */
export function useAddSite(known: KbSites, onClose: () => void, onChanged: (added?: KbSite) => void) {
  const [{ asked, ...dialog }, setDialog] = useState(START);
  const refuse = (error: string) => setDialog({ ...START, error });
  const close = () => {
    setDialog(START);
    onClose();
  };

  async function send(url: string, token?: string) {
    setDialog({ ...START, phase: 'verifying' });
    const answer = await add(url, token);
    if (answer.success) {
      showGlobalToast(`已加入 ${answer.data.site?.host || url}，点「开始补充」开始抓取`, 'success');
      onChanged(answer.data.site);
      return close();
    }
    const confirmToken = answer.details?.['confirmToken'];
    if (isSiteNeedsConfirm(answer) && typeof confirmToken === 'string' && confirmToken) {
      const evidence = siteEvidenceRows(answer.details?.['evidence']);
      return setDialog({ phase: 'confirm', evidence, error: null, asked: { url, token: confirmToken } });
    }
    if (answer.conflict) onChanged();
    const { status, errorCode, reason, details } = answer;
    if (errorCode === undefined && ![400, 403, 409, 429, 503].includes(status))
      console.warn('[kb-sites] 加站失败，原因未收录', { status, reason, details });
    const hasLapsed = isSiteNeedsConfirm(answer) && !answer.reason;
    refuse(hasLapsed ? KB_SITE_CONFIRM_EXPIRED_TEXT : siteActionErrorMessage(answer));
  }

  return {
    ...dialog,
    usedSites: known.sites.length,
    maxSites: known.maxSites,
    onClose: close,
    onSubmit: (address: string) => {
      const url = address.trim();
      const error = objection(known, url);
      if (error) refuse(error);
      else void send(url);
    },
    onConfirm: () => {
      if (asked) void send(asked.url, asked.token);
      else refuse('这个确认已经失效了，请重新添加一次');
    },
  };
}
