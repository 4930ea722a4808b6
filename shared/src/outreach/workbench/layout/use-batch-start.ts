import { useState } from 'react';
import { readAtLast } from '@/core/http/lost-answer';
import { showGlobalToast } from '@/design/theme';
import { readCompaniesInWork } from '../../jobs/pool-batch';
import type { OutreachPoolMember } from '../../model/member';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard } from '../board/board-context';
import { firstQuery } from '../board/query';
import { readAll } from '../board/select-all';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';

/** Those with which another window, or a colleague, has a batch under way. */
async function readInWork(jobs: readonly WorkbenchBatchJob[]): Promise<ReadonlySet<string>> {
  const agents = groupSelectedMembersByAgent(jobs.flatMap(({ members }) => members));
  const keys = await Promise.all(
    agents.map(async ({ agentId }) =>
      (await readCompaniesInWork(agentId)).map((companyId) => poolMemberKey(agentId, companyId)),
    ),
  );
  return new Set(keys.flat());
}

/** Whose `stateOf` is as it was when the user confirmed, and with whom nobody else is at work. */
const stillFits =
  (chosen: readonly OutreachPoolMember[], stateOf: (member: OutreachPoolMember) => string) =>
  async (agentId: number, companyIds: readonly number[]): Promise<readonly number[] | null> => {
    const inWork = await readCompaniesInWork(agentId);
    const answer = await readAtLast<OutreachPoolMember[]>(async () => {
      const all = await readAll(firstQuery(agentId, null));
      return all ? { data: all, status: 200 } : { error: '加载失败', status: 0 };
    });
    if (answer.error !== undefined) return null;
    const now = new Map(answer.data.map((member) => [member.company_basic_id, stateOf(member)]));
    return chosen
      .filter((member) => now.get(member.company_basic_id) === stateOf(member))
      .map(({ company_basic_id: id }) => id)
      .filter((id) => companyIds.includes(id) && !inWork.includes(id));
  };

const companiesIn = (jobs: readonly WorkbenchBatchJob[]) =>
  jobs.reduce((sum, { members }) => sum + members.length, 0);

/** Begins a batch that was confirmed, without those whom it no longer fits. */
export function useBatchStart() {
  const { store, renewSelected } = useBoard();
  const run = useBatchRun((state) => state.run);
  const [isReading, setReading] = useState(false);
  /**
   * The companies are as they were when they were chosen. Since then a mail may have gone out, the customer have answered, or
   * somebody else have decided: whose `stateOf` is another one by now is left out. False: nobody knows how they stand.
   */
  const start = async (
    jobs: readonly WorkbenchBatchJob[],
    stateOf: (member: OutreachPoolMember) => string,
    reason: string,
  ): Promise<boolean> => {
    setReading(true);
    // In this order: what is done with meanwhile shows in the companies.
    const inWork = await readInWork(jobs);
    const isKnown = await renewSelected();
    setReading(false);
    if (!isKnown) {
      showGlobalToast('加载失败，请重试', 'error');
      return false;
    }
    const { selected, query } = store.getState();
    store.setState({ dialog: null });
    const isAsBefore = (member: OutreachPoolMember) => {
      const key = memberSelectionKey(member, query.agentId);
      const now = selected.get(key);
      return now !== undefined && !inWork.has(key) && stateOf(now) === stateOf(member);
    };
    const left = jobs.map((job) => {
      const members = job.members.filter(isAsBefore);
      return { ...job, members, stillFits: stillFits(members, stateOf) };
    });
    const gone = companiesIn(jobs) - companiesIn(left);
    if (gone) showGlobalToast(`已跳过 ${gone} 家：${reason}`, 'warning');
    const waiting = left.filter(({ members }) => members.length);
    if (waiting.length) void run(waiting);
    return true;
  };
  return { isReading, start };
}
