import { agents } from '../../agents/seed';
import type { AgentRecord } from '../../agents/records';
import { DAY, HOUR } from '../../core/clock';
import type { SeedContext } from '../../core/world';
import type { ProspectCompany } from '../../prospects/records';
import { companies } from '../../prospects/seed';
import { LAMPS } from '../../trade/example';
import type { PoolMember, StoredPlan, StoredStep } from '../records';
import { writeSteps } from './write-plan';

/** State of the outreach to a seeded company. */
type Story =
  /** Proposed by the assistant, without a decision. */
  | 'proposed'
  | 'joined'
  /** The first mail awaits approval, or all mails do. */
  | 'first'
  | 'all'
  /** The whole plan, or its end, awaits confirmation. */
  | 'plan'
  | 'exit'
  /** No contact has a mail address. */
  | 'unreachable'
  /** One or two mails are sent; the next one is approved. */
  | 'one'
  | 'two'
  | 'paused'
  /** The customer replied to the second mail. */
  | 'replied'
  /** All mails are sent without a reply: not yet or already reported to the user. */
  | 'over'
  | 'completed'
  /** The first mail could not be sent; with "stubborn" a retry fails too. */
  | 'failed'
  | 'stubborn';

const times = (story: Story, count: number): Story[] => Array.from({ length: count }, () => story);

/** The states of the seeded pools by assistant, newest companies first. */
const STORIES: Record<number, Story[]> = {
  21: [
    ...times('proposed', 3),
    'joined',
    ...times('replied', 3),
    'plan',
    'all',
    'exit',
    'over',
    'unreachable',
    ...times('first', 12),
    ...times('one', 8),
    ...times('two', 6),
    ...times('paused', 2),
    'failed',
    'stubborn',
    ...times('completed', 3),
  ],
  22: [...times('first', 3), ...times('one', 5), ...times('two', 2), ...times('completed', 2)],
  23: [...times('first', 2), ...times('two', 2), ...times('completed', 2)],
};

const SENT: Partial<Record<Story, number>> = {
  one: 1,
  two: 2,
  paused: 1,
  replied: 2,
  failed: 1,
  stubborn: 1,
};
const ALL_SENT: readonly Story[] = ['over', 'completed'];
const APPROVED: readonly Story[] = ['one', 'two', 'paused', 'failed', 'stubborn'];
const UNPLANNED: readonly Story[] = ['proposed', 'joined', 'unreachable'];

/** Companies named in the seeded message centre, with the state that matches their message. */
const STATE_BY_NAME: Partial<Record<string, Story>> = {
  'Casa Brillante S.L.': 'replied',
  'Nordwind Leuchten GmbH': 'first',
  'Oriel Trading FZE': 'unreachable',
};
/** Orders a pool so that the named companies get their state. */
function orderByState(pool: ProspectCompany[], stories: readonly Story[]): ProspectCompany[] {
  const ordered = [...pool];
  for (const [name, story] of Object.entries(STATE_BY_NAME)) {
    const [from, to] = [
      ordered.findIndex(({ display_name }) => display_name === name),
      stories.indexOf(story as Story),
    ];
    const [company, other] = [ordered[from], ordered[to]];
    if (company && other) [ordered[from], ordered[to]] = [other, company];
  }
  return ordered;
}

const FIRST_ID = 101;
const seededMembers = Object.entries(STORIES).flatMap(([agent, stories]) =>
  stories.map((story, index) => ({ agent: Number(agent), story, index })),
);
/** The seeded state of a member; undefined for members that joined later. */
export const storyOf = ({ id }: Pick<PoolMember, 'id'>): Story | undefined =>
  seededMembers[id - FIRST_ID]?.story;

export function seedMembers({ world, ago }: SeedContext): PoolMember[] {
  const [known, assistants] = [world.get(companies), world.get(agents)];
  const pools = new Map(
    Object.entries(STORIES).map(([agent_id, stories]) => [
      Number(agent_id),
      orderByState(
        known.filter(({ outreach_agent_id }) => outreach_agent_id === Number(agent_id)),
        stories,
      ),
    ]),
  );
  return seededMembers.flatMap(({ agent: agent_id, story, index }, memberIndex) => {
    const agent = assistants.find(({ id }) => id === agent_id);
    const company = pools.get(agent_id)?.[index];
    return agent && company
      ? [seedMember({ story, agent, company, id: FIRST_ID + memberIndex, index, ago })]
      : [];
  });
}

interface SeededMember {
  story: Story;
  agent: AgentRecord;
  company: ProspectCompany;
  id: number;
  index: number;
  ago: SeedContext['ago'];
}

function seedMember({ story, agent, company, id, index, ago }: SeededMember): PoolMember {
  const now = Date.parse(ago(0));
  const steps = UNPLANNED.includes(story) ? [] : writeSteps({ id }, agent, company, now, LAMPS);
  const all = steps.length;
  // The assistant asks for confirmation before the last mail.
  const sent = ALL_SENT.includes(story) ? all : story === 'exit' ? all - 1 : (SENT[story] ?? 0);
  // One mail every second day, the latest hours or days ago; completed ones reach back into last year.
  const past = story === 'completed' ? (id % 5) * 100 * DAY : 0;
  const rest = past + (story === 'replied' ? 0 : (index % 4) * DAY);
  const sentAt = (day: number) => now - rest - (sent - day - 1) * 2 * DAY - (3 + (index % 7)) * HOUR;
  const startedAt = sent ? sentAt(0) - DAY : now - (index + 1) * HOUR;
  for (const [stepIndex, step] of steps.entries()) {
    if (stepIndex < sent) markSent(step, story, sentAt(stepIndex));
    else if (story === 'all' || story === 'exit') step.status = 'AWAITING_APPROVAL';
    else if (stepIndex === sent && APPROVED.includes(story))
      Object.assign(step, { is_approved: true, status: 'PENDING' });
    else if (sent) step.status = 'PENDING';
  }
  const plan: StoredPlan = {
    kind: story === 'plan' || story === 'exit' ? story : 'step',
    steps,
    created_at: new Date(startedAt).toISOString(),
    updated_at: new Date(sent ? sentAt(sent - 1) : startedAt).toISOString(),
  };
  return {
    id,
    agent_id: agent.id,
    company_basic_id: company.id,
    enrolled_at: new Date(startedAt - HOUR / 2).toISOString(),
    started_at: story === 'proposed' || story === 'joined' ? null : new Date(startedAt).toISOString(),
    paused_at: story === 'paused' ? ago(5 * HOUR) : null,
    left: null,
    plan: UNPLANNED.includes(story) ? null : plan,
    told_until: ago(0),
    is_concluded: ALL_SENT.includes(story) || story === 'unreachable',
  };
}

function markSent(step: StoredStep, story: Story, at: number): void {
  const time = new Date(at).toISOString();
  const status = story === 'failed' || story === 'stubborn' ? 'FAILED' : 'COMPLETED';
  if (story === 'stubborn') step.fails_again = true;
  Object.assign(step, { status, is_approved: true, scheduled_at: time, executed_at: time });
}
