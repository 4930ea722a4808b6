import { agents } from '../../agents/seed';
import type { AgentRecord } from '../../agents/records';
import { DAY, HOUR } from '../../core/clock';
import type { SeedContext } from '../../core/world';
import type { ProspectCompany } from '../../prospects/records';
import { companies } from '../../prospects/seed';
import { LAMPS } from '../../trade/example';
import type { PoolMember, StoredPlan, StoredStep } from '../records';
import { writeSteps } from './write-plan';

/** How far the outreach to a seeded company has come. */
type Story =
  /** Proposed by the assistant; the user has not decided. */
  | 'proposed'
  | 'joined'
  /** The first mail awaits approval; all of them do. */
  | 'first'
  | 'all'
  /** The plan as a whole, or the end of it, awaits a confirmation. */
  | 'plan'
  | 'exit'
  /** Nobody there can be written to. */
  | 'unreachable'
  /** One or two mails are out, the next is approved. */
  | 'one'
  | 'two'
  | 'paused'
  /** The customer has answered the second mail. */
  | 'replied'
  /** All mails are out: nobody has answered, or the user knows that already. */
  | 'over'
  | 'completed'
  /** The first mail could not be sent; it would not go out a second time either. */
  | 'failed'
  | 'stubborn';

const times = (story: Story, count: number): Story[] => Array.from({ length: count }, () => story);

/** The seeded pools by their assistants, the newest companies first. */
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
const WHOLE: readonly Story[] = ['over', 'completed'];
const APPROVED: readonly Story[] = ['one', 'two', 'paused', 'failed', 'stubborn'];
const UNPLANNED: readonly Story[] = ['proposed', 'joined', 'unreachable'];

/** What the message centre says of single companies is true. */
const TOLD_OF: Partial<Record<string, Story>> = {
  'Casa Brillante S.L.': 'replied',
  'Nordwind Leuchten GmbH': 'first',
  'Oriel Trading FZE': 'unreachable',
};
/** Puts them where their stories are. */
function inOrder(pool: ProspectCompany[], stories: readonly Story[]): ProspectCompany[] {
  const ordered = [...pool];
  for (const [name, story] of Object.entries(TOLD_OF)) {
    const [from, to] = [
      ordered.findIndex(({ display_name }) => display_name === name),
      stories.indexOf(story as Story),
    ];
    const [company, other] = [ordered[from], ordered[to]];
    if (company && other) [ordered[from], ordered[to]] = [other, company];
  }
  return ordered;
}

const FIRST = 101;
const told = Object.entries(STORIES).flatMap(([agent, stories]) =>
  stories.map((story, index) => ({ agent: Number(agent), story, index })),
);
/** What a seeded member has been through; nothing for one that joined later. */
export const storyOf = ({ id }: Pick<PoolMember, 'id'>): Story | undefined => told[id - FIRST]?.story;

export function seedMembers({ world, ago }: SeedContext): PoolMember[] {
  const [known, assistants] = [world.get(companies), world.get(agents)];
  const pools = new Map(
    Object.entries(STORIES).map(([agent_id, stories]) => [
      Number(agent_id),
      inOrder(
        known.filter(({ outreach_agent_id }) => outreach_agent_id === Number(agent_id)),
        stories,
      ),
    ]),
  );
  return told.flatMap(({ agent: agent_id, story, index }, place) => {
    const agent = assistants.find(({ id }) => id === agent_id);
    const company = pools.get(agent_id)?.[index];
    return agent && company ? [tell({ story, agent, company, id: FIRST + place, index, ago })] : [];
  });
}

interface Telling {
  story: Story;
  agent: AgentRecord;
  company: ProspectCompany;
  id: number;
  index: number;
  ago: SeedContext['ago'];
}

function tell({ story, agent, company, id, index, ago }: Telling): PoolMember {
  const now = Date.parse(ago(0));
  const steps = UNPLANNED.includes(story) ? [] : writeSteps({ id }, agent, company, now, LAMPS);
  const all = steps.length;
  // Before the last mail the assistant asks whether to end it there.
  const sent = WHOLE.includes(story) ? all : story === 'exit' ? all - 1 : (SENT[story] ?? 0);
  // A mail every second day, the latest some hours or days ago; what is completed reaches back into last year.
  const past = story === 'completed' ? (id % 5) * 100 * DAY : 0;
  const rest = past + (story === 'replied' ? 0 : (index % 4) * DAY);
  const sentAt = (place: number) => now - rest - (sent - place - 1) * 2 * DAY - (3 + (index % 7)) * HOUR;
  const began = sent ? sentAt(0) - DAY : now - (index + 1) * HOUR;
  for (const [place, step] of steps.entries()) {
    if (place < sent) finish(step, story, sentAt(place));
    else if (story === 'all' || story === 'exit') step.status = 'AWAITING_APPROVAL';
    else if (place === sent && APPROVED.includes(story))
      Object.assign(step, { is_approved: true, status: 'PENDING' });
    else if (sent) step.status = 'PENDING';
  }
  const plan: StoredPlan = {
    kind: story === 'plan' || story === 'exit' ? story : 'step',
    steps,
    created_at: new Date(began).toISOString(),
    updated_at: new Date(sent ? sentAt(sent - 1) : began).toISOString(),
  };
  return {
    id,
    agent_id: agent.id,
    company_basic_id: company.id,
    enrolled_at: new Date(began - HOUR / 2).toISOString(),
    started_at: story === 'proposed' || story === 'joined' ? null : new Date(began).toISOString(),
    paused_at: story === 'paused' ? ago(5 * HOUR) : null,
    left: null,
    plan: UNPLANNED.includes(story) ? null : plan,
    told_until: ago(0),
    is_concluded: WHOLE.includes(story) || story === 'unreachable',
  };
}

function finish(step: StoredStep, story: Story, at: number): void {
  const time = new Date(at).toISOString();
  const status = story === 'failed' || story === 'stubborn' ? 'FAILED' : 'COMPLETED';
  if (story === 'stubborn') step.fails_again = true;
  Object.assign(step, { status, is_approved: true, scheduled_at: time, executed_at: time });
}
