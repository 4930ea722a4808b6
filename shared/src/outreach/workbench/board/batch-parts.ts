import type { OutreachPoolBatchRequest } from '../../model/pool-batch';
import { groupSelectedMembersByAgent, type WorkbenchBatchJob } from '../model/batch-jobs';
import { poolMemberKey } from '../model/member-key';

/** One batch request; covers the companies of one assistant. */
export interface BatchPart {
  agentId: number;
  /** The verb used in the progress and result texts. */
  label: string;
  request: OutreachPoolBatchRequest;
}

/** A part that waits for its turn. */
export interface QueuedPart extends BatchPart, Pick<WorkbenchBatchJob, 'filterUnchanged'> {}

export const countCompanies = ({ request }: BatchPart): number => request.company_basic_ids.length;

export const partsOf = (jobs: readonly WorkbenchBatchJob[]): QueuedPart[] =>
  jobs.flatMap(({ label, filterUnchanged, ...job }) =>
    groupSelectedMembersByAgent(job.members).flatMap(({ agentId, companyIds }) => {
      const ids = [...new Set(companyIds.map(Number))].filter((id) => id > 0);
      const request: OutreachPoolBatchRequest = {
        action: job.action,
        company_basic_ids: ids,
        reason: job.reason || undefined,
        company_tag_ids: job.companyTagIds?.length ? job.companyTagIds : undefined,
        resume_paused: job.resumePaused || undefined,
        send_immediately: job.sendImmediately || undefined,
      };
      return ids.length ? [{ agentId, label, request, filterUnchanged }] : [];
    }),
  );

/** The parts with only the companies whose keys are given. */
export const withSelected = (parts: readonly QueuedPart[], keys: ReadonlySet<string>): QueuedPart[] =>
  parts.flatMap(({ request, ...part }) => {
    const ids = request.company_basic_ids.filter((id) => keys.has(poolMemberKey(part.agentId, id)));
    return ids.length ? [{ ...part, request: { ...request, company_basic_ids: ids } }] : [];
  });

/** Re-reads the companies and drops those that have changed since the user's confirmation. Null if they cannot be read. */
export async function withoutChanged({ filterUnchanged, ...part }: QueuedPart): Promise<BatchPart | null> {
  if (!filterUnchanged) return part;
  const { agentId, request } = part;
  const ids = await filterUnchanged(agentId, request.company_basic_ids);
  return ids && { ...part, request: { ...request, company_basic_ids: [...ids] } };
}
