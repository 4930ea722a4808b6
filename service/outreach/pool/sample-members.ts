import { agents } from '../../agents/seed';
import type { AgentRecord } from '../../agents/records';
import { DAY, HOUR } from '../../core/clock';
import type { SeedContext } from '../../core/world';
import type { ProspectCompany } from '../../prospects/records';
import { companies } from '../../prospects/seed';
import { LAMPS } from '../../trade/example';
import type { PoolMember, StoredPlan, StoredStep } from '../records';
import { writeSteps } from './write-plan';
import { PLACE_BY_NAME } from './sample-pools';

/** State of the outreach to a sample company. */
type SampleState =
  /** Proposed by the assistant, without a decision. */
  | 'proposed'
  | 'joined'
  | 'mails to approve'
  /** The whole plan, or only its last mail, awaits confirmation. */
  | 'plan to confirm'
  | 'end to confirm'
  /** No contact has a mail address. */
  | 'unreachable'
  /** The other mails are approved. */
  | 'one mail sent'
  | 'two mails sent'
  | 'paused'
  /** The customer replied to the second mail. */
  | 'replied'
  /** All mails are sent. The assistant proposes to return the company to its group. */
  | 'no reply'
  /** All mails were sent long ago. */
  | 'completed'
  /** The first mail could not be sent. */
  | 'failed'
  | 'fails again on retry';

const times = (state: SampleState, count: number): SampleState[] =>
  Array.from({ length: count }, () => state);

/** The sample companies of each assistant, newest first. */
const SAMPLE_STATES: Record<number, SampleState[]> = {
  21: [
    ...times('proposed', 3),
    'joined',
    ...times('replied', 3),
    'plan to confirm',
    'mails to approve',
    'end to confirm',
    'no reply',
    'unreachable',
    ...times('mails to approve', 12),
    ...times('one mail sent', 8),
    ...times('two mails sent', 6),
    ...times('paused', 2),
    'failed',
    'fails again on retry',
    ...times('completed', 3),
  ],
  22: [
    ...times('mails to approve', 3),
    ...times('one mail sent', 5),
    ...times('two mails sent', 2),
    ...times('completed', 2),
  ],
  23: [...times('mails to approve', 2), ...times('two mails sent', 2), ...times('completed', 2)],
};

const SENT_COUNT: Partial<Record<SampleState, number>> = {
  'one mail sent': 1,
  'two mails sent': 2,
  paused: 1,
  replied: 2,
  failed: 1,
  'fails again on retry': 1,
};
/** What the user confirms; by default the next mail. */
const PLAN_KINDS: Partial<Record<SampleState, StoredPlan['kind']>> = {
  'plan to confirm': 'plan',
  'end to confirm': 'exit',
};
const ALL_SENT: readonly SampleState[] = ['no reply', 'completed'];
const UNPLANNED: readonly SampleState[] = ['proposed', 'joined', 'unreachable'];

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
const seededMembers = Object.entries(SAMPLE_STATES).flatMap(([agent, states]) =>
  states.map((state, index) => ({ agent: Number(agent), state, index })),
);
/** The seeded state of a member; undefined for members that joined later. */
export const sampleStateOf = ({ id }: Pick<PoolMember, 'id'>): SampleState | undefined =>
  seededMembers[id - FIRST_ID]?.state;

export function createSampleMembers({ world, ago }: SeedContext): PoolMember[] {
  const [known, assistants] = [world.get(companies), world.get(agents)];
  const pools = new Map(
    Object.keys(SAMPLE_STATES).map((agent_id) => [
      Number(agent_id),
      orderByState(known.filter(({ outreach_agent_id }) => outreach_agent_id === Number(agent_id))),
    ]),
  );
  return seededMembers.flatMap(({ agent: agent_id, state, index }, memberIndex) => {
    const agent = assistants.find(({ id }) => id === agent_id);
    const company = pools.get(agent_id)?.[index];
    return agent && company
      ? [createMember({ state, agent, company, id: FIRST_ID + memberIndex, index, ago })]
      : [];
  });
}

interface MemberOptions {
  state: SampleState;
  agent: AgentRecord;
  company: ProspectCompany;
  id: number;
  index: number;
  ago: SeedContext['ago'];
}

/** How many of the planned mails were sent. */
function sentCountOf(state: SampleState, planned: number): number {
  if (ALL_SENT.includes(state)) return planned;
  // The assistant asks for confirmation before the last mail.
  return state === 'end to confirm' ? planned - 1 : (SENT_COUNT[state] ?? 0);
}

function createMember({ state, agent, company, id, index, ago }: MemberOptions): PoolMember {
  const now = Date.parse(ago(0));
  const steps = UNPLANNED.includes(state) ? [] : writeSteps({ id }, agent, company, now, LAMPS);
  const sent = sentCountOf(state, steps.length);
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
    kind: PLAN_KINDS[state] ?? 'step',
    steps,
    created_at: new Date(startedAt).toISOString(),
    updated_at: new Date(sent ? sentAt(sent - 1) : startedAt).toISOString(),
  };
  return {
    id,
    agent_id: agent.id,
    company_basic_id: company.id,
    enrolled_at: new Date(startedAt - HOUR / 2).toISOString(),
    started_at: state === 'proposed' || state === 'joined' ? null : new Date(startedAt).toISOString(),
    paused_at: state === 'paused' ? ago(5 * HOUR) : null,
    left: null,
    plan: UNPLANNED.includes(state) ? null : plan,
    told_until: ago(0),
    is_concluded: ALL_SENT.includes(state) || state === 'unreachable',
  };
}

function markSent(step: StoredStep, state: SampleState, at: number): void {
  const time = new Date(at).toISOString();
  const status = state === 'failed' || state === 'fails again on retry' ? 'FAILED' : 'COMPLETED';
  if (state === 'fails again on retry') step.fails_again = true;
  Object.assign(step, { status, is_approved: true, scheduled_at: time, executed_at: time });
}
