import { useState } from 'react';
import { readBefore, STATE_UNKNOWN } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { readCompaniesInWork } from '../../jobs/pool-batch';
import type { OutreachPoolMember } from '../../model/member';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard } from '../board/board-context';
import { firstQuery } from '../board/query';
import { readAll } from '../board/select-all';
import { hasOwnTexts } from '../drafts/edits';
import { useLatestStepDrafts } from '../drafts/StepDraftsProvider';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';

/** Companies with which another window, or a colleague, has a batch under way. */
async function readInWork(jobs: readonly WorkbenchBatchJob[]): Promise<ReadonlySet<string> | null> {
  const agents = groupSelectedMembersByAgent(jobs.flatMap(({ members }) => members));
  const lists = await Promise.all(
    agents.map(async ({ agentId }) => ({ agentId, inWork: await readCompaniesInWork(agentId) })),
  );
  if (lists.some(({ inWork }) => inWork.error !== undefined)) return null;
  return new Set(
    lists.flatMap(({ agentId, inWork }) => (inWork.data as number[]).map((id) => poolMemberKey(agentId, id))),
  );
}

/**
 * Companies whose `stateOf` is as it was when the user confirmed, with which no other batch is at work, and whose mails the user
 * has not begun to change (`isChanged`) while the batch was at other assistants'.
 */
const stillFits =
  (
    chosen: readonly OutreachPoolMember[],
    stateOf: (member: OutreachPoolMember) => string,
    isChanged: (member: OutreachPoolMember) => boolean,
  ) =>
  async (agentId: number, companyIds: readonly number[]): Promise<readonly number[] | null> => {
    const inWork = await readCompaniesInWork(agentId);
    const all = await readBefore(() => readAll(firstQuery(agentId, null)));
    if (inWork.error !== undefined || all.error !== undefined) return null;
    const now = new Map(all.data.map((member) => [member.company_basic_id, stateOf(member)]));
    return chosen
      .filter((member) => now.get(member.company_basic_id) === stateOf(member) && !isChanged(member))
      .map(({ company_basic_id: id }) => id)
      .filter((id) => companyIds.includes(id) && !inWork.data.includes(id));
  };

const companiesIn = (jobs: readonly WorkbenchBatchJob[]) =>
  jobs.reduce((sum, { members }) => sum + members.length, 0);

/** Begins a batch that was confirmed, without those whom it no longer fits. */
export function useBatchStart() {
  const { store, renewSelected } = useBoard();
  const run = useBatchRun((state) => state.run);
  const readDrafts = useLatestStepDrafts();
  const [isReading, setReading] = useState(false);
  /**
   * The companies are as they were when they were chosen. Since then a mail may have gone out, the customer have answered, or
   * somebody else have decided: whose `stateOf` is another one by now is left out. False: nobody knows how they stand.
   */
  const start = async (
    jobs: readonly WorkbenchBatchJob[],
    stateOf: (member: OutreachPoolMember) => string,
    reason: string,
    asked = store.getState().dialog?.kind,
  ): Promise<boolean> => {
    setReading(true);
    // In this order: what is done with meanwhile shows in the companies.
    const inWork = await readInWork(jobs);
    const isKnown = inWork !== null && (await renewSelected());
    setReading(false);
    if (!isKnown) {
      showGlobalErrorNotice(STATE_UNKNOWN, { onRetry: () => start(jobs, stateOf, reason, asked) });
      return false;
    }
    const { selected, query, dialog } = store.getState();
    // When the notice's "重试" is pressed, another dialog may be open.
    if (dialog?.kind === asked) store.setState({ dialog: null });
    const isAsBefore = (member: OutreachPoolMember) => {
      const key = memberSelectionKey(member, query.agentId);
      const now = selected.get(key);
      return now !== undefined && !inWork.has(key) && stateOf(now) === stateOf(member);
    };
    const left = jobs.map((job) => {
      const members = job.members.filter(isAsBefore);
      // Approved by a batch, a mail goes out with the text that the service has.
      const isChanged = ({ plan }: OutreachPoolMember) =>
        job.action === 'approve' && hasOwnTexts(readDrafts(), plan);
      return { ...job, members, stillFits: stillFits(members, stateOf, isChanged) };
    });
    const gone = companiesIn(jobs) - companiesIn(left);
    if (gone) showGlobalToast(`已跳过 ${gone} 家：${reason}`, 'warning');
    const waiting = left.filter(({ members }) => members.length);
    if (waiting.length) void run(waiting);
    return true;
  };
  return { isReading, start };
}
