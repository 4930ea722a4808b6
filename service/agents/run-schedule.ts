import { normalizeTargetLeadCount } from '@/agents/model/tier-limits';
import { resolveMemberType } from '@/credit/member-type';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { accountOf, ACCOUNTS } from '../account/seed';
import { runningTurn } from '../chat/answer/turns';
import { newChat, type ChatRecord } from '../chat/records';
import { chats } from '../chat/seed';
import {
  beforeEachRequest,
  DAY,
  defineData,
  HOUR,
  HttpError,
  MINUTE,
  recordOrEmpty,
  type World,
} from '../core';
import { membershipOf } from '../credit/membership';
import type { AgentRecord } from './records';
import { chatOfAgent } from './runs';
import { agents } from './seed';
import { startRun } from './start-run';

const RUN_MESSAGE = '按当前配置先找一批客户';
/** Schedules are in Chinese time. */
const CHINA_OFFSET = 8 * HOUR;

/** Time up to which schedules have been handled, and searches that start when their owner first opens the list. */
const schedule = defineData('agent-run-schedule', ({ world }) => ({
  until: world.data.born,
  waiting: [{ user_id: ACCOUNTS.many.user_id, agent_id: 43 }],
}));

const matchesField = (field: string, value: number): boolean =>
  field === '*' ||
  field.split(',').some((piece) => {
    const [first = 0, last = first] = piece.split('-').map(Number);
    return value >= first && value <= last;
  });

/** Whether a cron schedule of five fields was due between two times. */
export function wasDue(cron: string, from: number, to: number): boolean {
  const [minute = '', hour = '', dayOfMonth = '*', , weekdays = '*'] = cron.split(' ');
  const today = Math.floor((to + CHINA_OFFSET) / DAY) * DAY - CHINA_OFFSET;
  for (let at = today + Number(hour) * HOUR + Number(minute) * MINUTE; at > from; at -= DAY) {
    const date = new Date(at + CHINA_OFFSET);
    const isRunDay = matchesField(dayOfMonth, date.getUTCDate()) && matchesField(weekdays, date.getUTCDay());
    if (isRunDay && at <= to) return true;
  }
  return false;
}

function chatFor(world: World, agent: AgentRecord): ChatRecord {
  const existing = chatOfAgent(world, agent);
  if (existing) return existing;
  const { id: agent_id, user_id, name, agent_type, avatar_url } = agent;
  const chat: ChatRecord = {
    ...newChat(world.nextId('chat'), user_id, name, world.time()),
    agent_id,
    agent_name: name,
    agent_type,
    agent_avatar_url: avatar_url,
  };
  world.get(chats).push(chat);
  agent.schedule_chat_id = chat.id;
  return chat;
}

/** Limits the number of companies to what the owner's membership allows now, as the client's forms show it. */
function withAllowedCount(world: World, agent: AgentRecord): AgentRecord {
  const { user_id, prompt_slots } = agent;
  const target_lead_count = normalizeTargetLeadCount(
    Number(recordOrEmpty(prompt_slots['run'])['target_lead_count']),
    resolveMemberType(membershipOf(world, user_id)),
    isInActiveOrganization(accountOf(world, user_id)),
  );
  return { ...agent, prompt_slots: { ...prompt_slots, run: { target_lead_count } } };
}

function startScheduledRun(world: World, agent: AgentRecord) {
  const chat = chatFor(world, agent);
  if (runningTurn(world, chat.id)) return undefined;
  try {
    return startRun(world, withAllowedCount(world, agent), chat, RUN_MESSAGE);
  } catch (error) {
    // The owner cannot pay; the run is skipped.
    if (error instanceof HttpError) return undefined;
    throw error;
  }
}

beforeEachRequest((world) => {
  const state = world.get(schedule);
  const now = world.clock.now();
  if (now - state.until < MINUTE) return;
  for (const agent of world.get(agents)) {
    const isOn = agent.agent_type === 'acquisition' && agent.schedule_enabled;
    if (isOn && wasDue(agent.schedule_cron, state.until, now)) startScheduledRun(world, agent);
  }
  state.until = now;
});

/** Starts a seeded run, so that its owner sees a search in progress. */
export function startSeededRuns(world: World, user_id: string): void {
  const { waiting } = world.get(schedule);
  const index = waiting.findIndex((one) => one.user_id === user_id);
  if (index < 0) return;
  const [start] = waiting.splice(index, 1);
  const agent = world.byId(agents, start?.agent_id);
  if (agent) startScheduledRun(world, agent);
}
