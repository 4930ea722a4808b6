import { readBeforeAction } from '@/core/http/read-before-action';
import { readCompaniesInBatches } from '../../jobs/pool-batch';
import type { OutreachPoolMember } from '../../model/member';
import { useBatchRun } from '../board/BatchRunProvider';
import { initialQuery } from '../board/query';
import { readAllMembers } from '../board/select-all';
import { hasLocalEdits } from '../drafts/edits';
import { useLatestStepDrafts } from '../drafts/StepDraftsProvider';
import type { WorkbenchBatchJob } from '../model/batch-jobs';

interface ConfirmedBatch {
  jobs: readonly WorkbenchBatchJob[];
  /** What the user's decision depends on. */
  fingerprintOf: (member: OutreachPoolMember) => string;
  /** Why companies may be left out, for the notice. */
  skipReason: string;
}

/**
 * Runs a batch that the user has confirmed. The selected records may be outdated by then: a mail may have gone out, the
 * customer replied, or a colleague decided. Companies are left out if their fingerprint has changed, if they are in another
 * batch, or if the user has edited their mails, since a batch sends the service's texts.
 */
export function useConfirmedBatch() {
  const run = useBatchRun((state) => state.run);
  const readDrafts = useLatestStepDrafts();
  return ({ jobs, fingerprintOf, skipReason }: ConfirmedBatch): void => {
    async function filterUnchanged(
      { action, members }: WorkbenchBatchJob,
      agentId: number,
      companyIds: readonly number[],
    ): Promise<number[] | null> {
      // Must run in this order: if a batch ends in between, the companies read afterwards show its result.
      const inBatch = await readCompaniesInBatches(agentId);
      const latest = await readBeforeAction(() => readAllMembers(initialQuery(agentId, null)));
      if (inBatch.error !== undefined || latest.error !== undefined) return null;
      const latestFingerprints = new Map(
        latest.data.map((member) => [member.company_basic_id, fingerprintOf(member)]),
      );
      const drafts = readDrafts();
      const isUnchanged = (member: OutreachPoolMember) =>
        latestFingerprints.get(member.company_basic_id) === fingerprintOf(member);
      const isEdited = ({ plan }: OutreachPoolMember) => action === 'approve' && hasLocalEdits(drafts, plan);
      return members
        .filter((member) => isUnchanged(member) && !isEdited(member))
        .map(({ company_basic_id }) => company_basic_id)
        .filter((id) => companyIds.includes(id) && !inBatch.data.includes(id));
    }
    const filteredJobs = jobs.map((job) => ({
      ...job,
      filterUnchanged: (agentId: number, ids: readonly number[]) => filterUnchanged(job, agentId, ids),
    }));
    void run(filteredJobs, skipReason);
  };
}
