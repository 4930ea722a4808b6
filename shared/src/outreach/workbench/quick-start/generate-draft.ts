import { formatOpsApiError } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { poll } from '@/core/http/poll';
import { getOutreachConfigGenerateStatus, startOutreachConfigGenerate } from '../../calls/drafts';
import type { OutreachConfigDraft } from '../../model/config-draft';
import type { OutreachQuickStartDraft } from './draft';

export const POLL_INTERVAL_MS = 1100;
const MAX_GENERATE_POLLS = 45;

/** The service's error text, which names what is missing. */
export const serviceErrorText = (failure: FailedResult, fallback: string): string =>
  formatOpsApiError(failure.data ?? failure, fallback) || fallback;
/** Estimates which step to show as running. */
const estimateStep = (pollCount: number): string =>
  pollCount < 2 ? 'reading' : pollCount < 6 ? 'profiling' : 'drafting';

type GenerateResult = { draft: Partial<OutreachConfigDraft>; error?: undefined } | { error: string };

/** Generates a draft from the company profile or from customers; null if cancelled. */
export async function generateDraft(
  source: 'kb' | 'prospects',
  { seaGroupIds, companyBasicIds, emailAccountId, agentName }: OutreachQuickStartDraft,
  { signal, onStep }: { signal: AbortSignal; onStep: (step: string) => void },
): Promise<GenerateResult | null> {
  const started = await startOutreachConfigGenerate({
    source,
    seaGroupIds,
    companyBasicIds,
    emailAccountId,
    agentName,
  });
  if (signal.aborted) return null;
  if (started.error !== undefined)
    return { error: serviceErrorText(started, '未能启动配置生成，请重试或改用手动填写') };

  let pollCount = 0;
  const ended = await poll({
    request: () => {
      pollCount += 1;
      onStep(estimateStep(pollCount));
      return getOutreachConfigGenerateStatus(started.data.job_id);
    },
    hasEnded: ({ status, draft }) => status === 'failed' || (status === 'done' && Boolean(draft)),
    intervalMs: POLL_INTERVAL_MS,
    maxRequests: MAX_GENERATE_POLLS,
    maxFailures: Infinity,
    signal,
  });
  if (ended.end === 'aborted') return null;
  if (ended.end !== 'done') return { error: '生成超时，建议重试或先改用手动填写' };
  const { status, draft, error } = ended.result;
  if (status === 'failed' || !draft) return { error: error || '未能提取有效客户画像，请重试或改用手动填写' };
  const { sea_group_ids: groups = [], company_basic_ids: companies = [] } = draft;
  return {
    draft: {
      source,
      ...draft,
      // Without companies of its own the draft applies to the user's selection, not to all customers.
      sea_group_ids: groups.length ? groups : seaGroupIds,
      company_basic_ids: companies.length ? companies : companyBasicIds,
    },
  };
}
