import { useState } from 'react';
import { readBefore, STATE_UNKNOWN } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { readCompaniesInBatches } from '../../jobs/pool-batch';
import type { OutreachPoolMember } from '../../model/member';
import { withSkipped } from '../board/batch-summary';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard } from '../board/board-context';
import { initialQuery } from '../board/query';
import { readAllMembers } from '../board/select-all';
import { hasLocalEdits } from '../drafts/edits';
import { useLatestStepDrafts } from '../drafts/StepDraftsProvider';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';

/** Companies that are in a batch of another window or a colleague. */
async function readCompaniesInOtherBatches(
  jobs: readonly WorkbenchBatchJob[],
): Promise<ReadonlySet<string> | null> {
  const agents = groupSelectedMembersByAgent(jobs.flatMap(({ members }) => members));
  const lists = await Promise.all(
    agents.map(async ({ agentId }) => ({ agentId, inBatch: await readCompaniesInBatches(agentId) })),
  );
  if (lists.some(({ inBatch }) => inBatch.error !== undefined)) return null;
  return new Set(
    lists.flatMap(({ agentId, inBatch }) =>
      (inBatch.data as number[]).map((id) => poolMemberKey(agentId, id)),
    ),
  );
}

/**
 * Re-reads an assistant's companies before its request. Returns those that are unchanged since the confirmation, are in
 * no other batch and have no local edits.
 */
const createUnchangedFilter =
  (
    confirmedMembers: readonly OutreachPoolMember[],
    fingerprintOf: (member: OutreachPoolMember) => string,
    hasEdits: (member: OutreachPoolMember) => boolean,
  ) =>
  async (agentId: number, companyIds: readonly number[]): Promise<readonly number[] | null> => {
    const inBatch = await readCompaniesInBatches(agentId);
    const all = await readBefore(() => readAllMembers(initialQuery(agentId, null)));
    if (inBatch.error !== undefined || all.error !== undefined) return null;
    const currentFingerprints = new Map(
      all.data.map((member) => [member.company_basic_id, fingerprintOf(member)]),
    );
    return confirmedMembers
      .filter(
        (member) =>
          currentFingerprints.get(member.company_basic_id) === fingerprintOf(member) && !hasEdits(member),
      )
      .map(({ company_basic_id: id }) => id)
      .filter((id) => companyIds.includes(id) && !inBatch.data.includes(id));
  };

const countCompanies = (jobs: readonly WorkbenchBatchJob[]) =>
  jobs.reduce((sum, { members }) => sum + members.length, 0);

/** Starts a confirmed batch without the companies that have changed. */
export function useBatchStart() {
  const { store, refreshSelected } = useBoard();
  const run = useBatchRun((state) => state.run);
  const readDrafts = useLatestStepDrafts();
  const [isReading, setReading] = useState(false);
  /**
   * The selected records may be outdated: a mail may have gone out, the customer replied, or a colleague decided.
   * Companies whose fingerprint has changed are skipped. Returns false if the current state could not be read.
   */
  const start = async (
    jobs: readonly WorkbenchBatchJob[],
    fingerprintOf: (member: OutreachPoolMember) => string,
    reason: string,
    dialogKind = store.getState().dialog?.kind,
  ): Promise<boolean> => {
    setReading(true);
    // Must run in this order: if a batch ends in between, the reloaded companies show its result.
    const inBatch = await readCompaniesInOtherBatches(jobs);
    const isUpToDate = inBatch !== null && (await refreshSelected());
    setReading(false);
    if (!isUpToDate) {
      showGlobalErrorNotice(STATE_UNKNOWN, { onRetry: () => start(jobs, fingerprintOf, reason, dialogKind) });
      return false;
    }
    const { selected, query, dialog } = store.getState();
    // Another dialog may be open when the user clicks "重试" in the notice.
    if (dialog?.kind === dialogKind) store.setState({ dialog: null });
    const isUnchanged = (member: OutreachPoolMember) => {
      const key = memberSelectionKey(member, query.agentId);
      const latestRecord = selected.get(key);
      return (
        latestRecord !== undefined &&
        !inBatch.has(key) &&
        fingerprintOf(latestRecord) === fingerprintOf(member)
      );
    };
    const remaining = jobs.map((job) => {
      // A batch sends the service's text, not the user's edits.
      const hasEdits = ({ plan }: OutreachPoolMember) =>
        job.action === 'approve' && hasLocalEdits(readDrafts(), plan);
      const members = job.members.filter((member) => isUnchanged(member) && !hasEdits(member));
      return { ...job, members, filterUnchanged: createUnchangedFilter(members, fingerprintOf, hasEdits) };
    });
    const skipped = { count: countCompanies(jobs) - countCompanies(remaining), reason };
    const nonEmpty = remaining.filter(({ members }) => members.length);
    const notice = nonEmpty.length ? null : withSkipped(null, skipped);
    if (notice) showGlobalToast(notice.message, notice.kind);
    else void run(nonEmpty, skipped);
    return true;
  };
  return { isReading, start };
}
