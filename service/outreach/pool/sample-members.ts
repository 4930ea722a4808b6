import { agents } from '../../agents/seed';
import type { AgentRecord } from '../../agents/records';
import { DAY, HOUR, type SeedContext } from '../../core';
import type { ProspectCompany } from '../../prospects/records';
import { companies } from '../../prospects/seed';
import { LAMPS } from '../../trade/trade';
import { newMember, type PoolMember, type StoredPlan, type StoredStep } from '../records';
import { writeSteps } from './write-plan';
import { PLACE_BY_NAME } from './sample-pools';
import states from './sample-states.json?raw';

interface State {
  /** Number of sent mails; -1: all but the last. Missing if there is no plan. */
  sent?: number;
  /** What the user confirms; by default the next mail. */
  kind?: StoredPlan['kind'];
}
/** States of the outreach to a company. */
const STATES = {
  /** Proposed by the assistant, without a decision. */
  proposed: {},
  joined: {},
  /** No contact has a mail address. */
  unreachable: {},
  'mails to approve': { sent: 0 },
  'plan to confirm': { sent: 0, kind: 'plan' },
  'end to confirm': { sent: -1, kind: 'exit' },
  /** The other mails are approved. */
  'one mail sent': { sent: 1 },
  'two mails sent': { sent: 2 },
  paused: { sent: 1 },
  /** The customer replied to the second mail. */
  replied: { sent: 2 },
  /** The first mail could not be sent. */
  failed: { sent: 1 },
  'fails again on retry': { sent: 1 },
  /** The assistant proposes to return the company to its group. */
  'no reply': { sent: Infinity },
  /** All mails were sent long ago. */
  completed: { sent: Infinity },
} satisfies Record<string, State>;
type SampleState = keyof typeof STATES;

/** Orders a pool so that the named companies get their state. */
function orderByState(pool: ProspectCompany[]): ProspectCompany[] {
  const ordered = [...pool];
  for (const [name, to] of Object.entries(PLACE_BY_NAME)) {
    const from = ordered.findIndex(({ display_name }) => display_name === name);
    const [company, other] = [ordered[from], ordered[to]];
    if (company && other) [ordered[from], ordered[to]] = [other, company];
  }
  return ordered;
}

const FIRST_ID = 101;
/** The states of the companies of each assistant, newest first, with the number of companies. */
const samples = JSON.parse(states) as Record<string, [state: SampleState, count: number][]>;
const seededMembers = Object.entries(samples)
  .flatMap(([agent, groups]) =>
    groups
      .flatMap(([state, count]) => Array.from({ length: count }, () => state))
      .map((state, index) => ({ agent_id: Number(agent), state, index })),
  )
  .map((sample, index) => ({ id: FIRST_ID + index, ...sample }));
/** The seeded state of a member; undefined for members that joined later. */
export const sampleStateOf = ({ id }: Pick<PoolMember, 'id'>): SampleState | undefined =>
  seededMembers[id - FIRST_ID]?.state;

export function createSampleMembers({ world, ago }: SeedContext): PoolMember[] {
  const [known, assistants] = [world.get(companies), world.get(agents)];
  const pools = new Map(
    Object.keys(samples).map((agent_id) => [
      Number(agent_id),
      orderByState(known.filter(({ outreach_agent_id }) => outreach_agent_id === Number(agent_id))),
    ]),
  );
  return seededMembers.flatMap((sample) => {
    const agent = assistants.find(({ id }) => id === sample.agent_id);
    const company = pools.get(sample.agent_id)?.[sample.index];
    return agent && company ? createMember(sample, agent, company, ago) : [];
  });
}

function createMember(
  { id, state, index }: (typeof seededMembers)[number],
  agent: AgentRecord,
  company: ProspectCompany,
  ago: SeedContext['ago'],
): PoolMember {
  const now = Date.parse(ago(0));
  const { sent: planned, kind = 'step' }: State = STATES[state];
  const steps = planned === undefined ? [] : writeSteps({ id }, agent, company, now, LAMPS);
  const sent = planned === -1 ? steps.length - 1 : Math.min(planned ?? 0, steps.length);
  // One mail every second day, the latest hours or days ago; completed ones reach back into last year.
  const ageOfLast =
    (state === 'completed' ? (id % 5) * 100 * DAY : 0) + (state === 'replied' ? 0 : (index % 4) * DAY);
  const sentAt = (stepIndex: number) =>
    now - ageOfLast - (sent - stepIndex - 1) * 2 * DAY - (3 + (index % 7)) * HOUR;
  const startedAt = sent ? sentAt(0) - DAY : now - (index + 1) * HOUR;
  for (const [stepIndex, step] of steps.entries()) {
    if (stepIndex < sent) markSent(step, state, sentAt(stepIndex));
    else if (sent && state !== 'end to confirm')
      Object.assign(step, { status: 'PENDING', is_approved: true });
  }
  const plan: StoredPlan = {
    kind,
    steps,
    created_at: new Date(startedAt).toISOString(),
    updated_at: new Date(sent ? sentAt(sent - 1) : startedAt).toISOString(),
  };
  return {
    ...newMember(id, agent.id, company.id, ago(0)),
    enrolled_at: new Date(startedAt - HOUR / 2).toISOString(),
    started_at: state === 'proposed' || state === 'joined' ? null : new Date(startedAt).toISOString(),
    paused_at: state === 'paused' ? ago(5 * HOUR) : null,
    plan: planned === undefined ? null : plan,
    is_concluded: planned === Infinity || state === 'unreachable',
  };
}

function markSent(step: StoredStep, state: SampleState, at: number): void {
  const time = new Date(at).toISOString();
  const status = state === 'failed' || state === 'fails again on retry' ? 'FAILED' : 'COMPLETED';
  if (state === 'fails again on retry') step.fails_again = true;
  Object.assign(step, { status, is_approved: true, scheduled_at: time, executed_at: time });
}
