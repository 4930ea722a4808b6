import { formatOpsApiError } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { poll } from '@/core/http/poll';
import { getOutreachConfigGenerateStatus, startOutreachConfigGenerate } from '../../calls/drafts';
import type { OutreachConfigDraft } from '../../model/config-draft';
import type { OutreachQuickStartDraft } from './draft';

export const POLL_INTERVAL_MS = 1100;
const MAX_GENERATE_POLLS = 45;

/** The service's own words tell what is missing. */
export const serviceWords = (failure: FailedResult, fallback: string): string =>
  formatOpsApiError(failure.data ?? failure, fallback) || fallback;
const generateStep = (asked: number): string =>
  asked < 2 ? 'reading' : asked < 6 ? 'profiling' : 'drafting';

type Made = { draft: Partial<OutreachConfigDraft>; error?: undefined } | { error: string };

/** Has the service draft an assistant from the company profile or from customers; nothing when that was called off. */
export async function generateDraft(
  source: 'kb' | 'prospects',
  { seaGroupIds, companyBasicIds, emailAccountId, agentName }: OutreachQuickStartDraft,
  { signal, onStep }: { signal: AbortSignal; onStep: (step: string) => void },
): Promise<Made | null> {
  const started = await startOutreachConfigGenerate({
    source,
    seaGroupIds,
    companyBasicIds,
    emailAccountId,
    agentName,
  });
  if (signal.aborted) return null;
  if (started.error !== undefined)
    return { error: serviceWords(started, '未能启动配置生成，请重试或改用手动填写') };

  let asked = 0;
  const ended = await poll({
    ask: () => {
      asked += 1;
      onStep(generateStep(asked));
      return getOutreachConfigGenerateStatus(started.data.job_id);
    },
    ended: ({ status, draft }) => status === 'failed' || (status === 'done' && Boolean(draft)),
    every: POLL_INTERVAL_MS,
    atMost: MAX_GENERATE_POLLS,
    failuresAllowed: Infinity,
    signal,
  });
  if (ended.end === 'aborted') return null;
  if (ended.end !== 'done') return { error: '生成超时，建议重试或先改用手动填写' };
  const { status, draft, error } = ended.answer;
  if (status === 'failed' || !draft) return { error: error || '未能提取有效客户画像，请重试或改用手动填写' };
  const given: Partial<OutreachConfigDraft> = draft;
  const { sea_group_ids: groups = [], company_basic_ids: companies = [] } = given;
  return {
    draft: {
      source,
      ...given,
      // Where it names nobody it is for those whom the user has chosen, not for all customers.
      sea_group_ids: groups.length ? groups : seaGroupIds,
      company_basic_ids: companies.length ? companies : companyBasicIds,
    },
  };
}
