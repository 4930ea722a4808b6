import { ACCOUNTS } from '../account/seed';
import { historyOf } from '../chat/history/build';
import { chats } from '../chat/seed';
import { DAY, defineData, HOUR, type World } from '../core';
import { bookPoints } from '../credit/ledger';
import { idsOfMany } from '../prospects/companies-of-many';
import { companiesOf } from '../prospects/seed';
import { priceOf } from './prices';
import type { AgentRecord } from './records';

/** A new search of an agent: an answer in its chat, and the companies that the answer found. */
export const newRun = (
  id: number,
  { id: agent_id, user_id }: Pick<AgentRecord, 'id' | 'user_id'>,
  chat_id: number,
  started_at: string,
) => ({
  id,
  agent_id,
  user_id,
  chat_id,
  /** The answer that runs the search. */
  message_id: 0,
  /** Requested number of companies; null when not specified. */
  target: null as number | null,
  /** Company ids in the order in which they were found. */
  companies: [] as number[],
  is_charged: false,
  started_at,
  finished_at: null as string | null,
});
export type AgentRun = ReturnType<typeof newRun>;

/** Oldest first. */
export const agentRuns = defineData('agent-runs', ({ world, ago }): AgentRun[] => {
  let id = 0;
  const run = (agent_id: number, chat_id: number, age: number, found: number[]): AgentRun => {
    const { user_id } = agent_id < 40 ? ACCOUNTS.complete : ACCOUNTS.many;
    return {
      ...newRun((id += 1), { id: agent_id, user_id }, chat_id, ago(age)),
      target: found.length,
      companies: found,
      is_charged: true,
      finished_at: ago(age - HOUR / 2),
    };
  };
  const chat = world.byId(chats, 103);
  const foundIds = chat ? historyOf(chat).companies.map((company) => company.id) : [];
  return [
    run(7, 103, DAY, foundIds.slice(0, 7)),
    run(7, 103, 3 * HOUR, foundIds.slice(7)),
    run(41, 142, 15 * DAY, idsOfMany(150, 100)),
    run(41, 142, 8 * DAY, idsOfMany(50, 100)),
    run(41, 142, 20 * HOUR, idsOfMany(0, 50)),
    run(42, 143, 30 * DAY, idsOfMany(1100, 1000)),
    run(42, 143, 2 * DAY, idsOfMany(1000, 100)),
    // The chat of this run has been deleted.
    run(46, 9998, 6 * DAY, idsOfMany(3000, 12)),
  ];
});

export const runOfAnswer = (world: World, message_id: number): AgentRun | undefined =>
  world.get(agentRuns).find((run) => run.message_id === message_id);

/** Ends a run when its answer has ended or was stopped, and charges for the companies found so far. */
export function endRun(world: World, message_id: number, time: string): void {
  const run = runOfAnswer(world, message_id);
  if (!run || run.finished_at) return;
  run.finished_at = time;
  if (run.is_charged) return;
  const foundCompanies = companiesOf(world, run.user_id).filter(({ id }) => run.companies.includes(id));
  const points = foundCompanies.reduce((sum, company) => sum + priceOf(company), 0);
  run.is_charged = true;
  if (points)
    bookPoints(world, {
      user_id: run.user_id,
      operation: '客户挖掘',
      points: -points,
      chat_id: run.chat_id,
      item_count: foundCompanies.length,
    });
}
