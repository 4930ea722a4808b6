import { agentOf } from '../../agents/visible';
import { beforeEachRequest, defineData, HttpError, routes, SECOND, type Call, type World } from '../../core';
import { agents } from '../../agents/seed';
import { approveAll, enroll, MEMBER_ACTIONS, nextMails, sendNow } from './actions';
import type { Action, ActionOptions } from './actions';
import { findMember } from './members';
import { NotReadyError } from './readiness';
import { reviewsOf } from './reviews';
import { isOpen } from './status';

interface Item {
  company_basic_id: number;
  item_status: 'queued' | 'succeeded' | 'failed' | 'not_ready';
  ok?: boolean;
  error?: string;
  reason?: string;
  /** The mails to send. If one is cancelled before its turn, the one planned after it must not take its place. */
  mails?: string[];
}
interface Batch extends ActionOptions {
  id: number;
  agent_id: number;
  action: string;
  started_at: string;
  /** Whether to resume paused companies first. */
  resumes: boolean;
  /** Whether to send approved mails immediately, instead of at their planned time. */
  now: boolean;
  /** Identifies the request; a repeated request starts no second batch. */
  token?: string;
  items: Item[];
}

const TIME_PER_COMPANY = SECOND;
const batches = defineData('outreach-batches', (): Batch[] => []);

const ACTIONS: Record<string, Action<Batch & Item>> = {
  ...MEMBER_ACTIONS,
  confirm_enroll: (world, _, member) => enroll(world, member),
  /** Confirms a proposed company, or approves the mails to a confirmed one. */
  approve(world, agent, member, { now }) {
    if (reviewsOf(world, member).some(({ kind }) => kind === 'outreach_pool_fill'))
      return enroll(world, member);
    // Its mails may have been cancelled since the request.
    if (member.plan?.steps.some(isOpen) === false) throw new NotReadyError('mission_ended');
    approveAll(world, agent, member, now);
  },
  send_now(world, agent, member, { mails }) {
    // These may have been cancelled, too.
    if (!sendNow(world, agent, member, mails).length) throw new NotReadyError('mission_ended');
  },
};

function processItem(world: World, batch: Batch, item: Item): void {
  const agent = world.byId(agents, batch.agent_id);
  const member = agent && findMember(world, agent.id, item.company_basic_id);
  if (!agent || !member || member.left)
    return void Object.assign(item, { item_status: 'not_ready', reason: 'not_found' });
  try {
    if (batch.resumes) member.paused_at = null;
    ACTIONS[batch.action]?.(world, agent, member, { ...batch, ...item });
    Object.assign(item, { item_status: 'succeeded', ok: true });
  } catch (error) {
    if (!(error instanceof NotReadyError)) throw error;
    const { reason } = error;
    if (reason === 'insufficient_points')
      Object.assign(item, { item_status: 'failed', ok: false, error: reason });
    else Object.assign(item, { item_status: 'not_ready', reason });
  }
}

const isQueued = ({ item_status }: Item) => item_status === 'queued';

/** Processes the companies that are due. */
beforeEachRequest((world) => {
  if (!world.has(batches)) return;
  for (const batch of world.get(batches))
    for (const [index, item] of batch.items.entries()) {
      const dueAt = Date.parse(batch.started_at) + (index + 1) * TIME_PER_COMPANY;
      if (isQueued(item) && dueAt <= world.clock.now()) processItem(world, batch, item);
    }
});

function toBody({ id, action, items }: Batch) {
  const next = items.findIndex(isQueued);
  return {
    batch_id: `batch-${id}`,
    action,
    status: next < 0 ? 'completed' : 'running',
    total: items.length,
    succeeded: items.filter(({ item_status }) => item_status === 'succeeded').length,
    items: items.map((item, index) => (index === next ? { ...item, item_status: 'running' } : item)),
    error: null,
  };
}

function createBatch(call: Call) {
  const agent = agentOf(call);
  const action = call.text('action');
  const ids = [...new Set(call.list('company_basic_ids').map(Number))];
  if (!Object.hasOwn(ACTIONS, action) || !ids.length) throw new HttpError(400, '请选择要处理的公司');
  const token = call.query.get('client_token') ?? '';
  const existing = token && call.world.get(batches).find((batch) => batch.token === token);
  if (existing) return { data: toBody(existing) };
  const batch: Batch = {
    id: call.world.nextId('outreach-batch'),
    agent_id: agent.id,
    action,
    started_at: call.world.time(),
    reason: call.text('reason'),
    tags: call.list('company_tag_ids').map(Number),
    resumes: call.flag('resume_paused'),
    now: call.flag('send_immediately'),
    token,
    items: ids.map((company_basic_id) => {
      const member = action === 'send_now' && findMember(call.world, agent.id, company_basic_id);
      return {
        company_basic_id,
        item_status: 'queued',
        ...(member ? { mails: nextMails(call.world, member) } : {}),
      };
    }),
  };
  call.world.get(batches).push(batch);
  return { data: toBody(batch) };
}

export const isBatchRunning = (world: World, agent_id: number): boolean =>
  world.get(batches).some((batch) => batch.agent_id === agent_id && batch.items.some(isQueued));

export default routes((on) => {
  on.post('/agents/:id/outreach-pool/batch', createBatch);
  on.get('/agents/:id/outreach-pool/batch', (call) => {
    const agent = agentOf(call);
    const mine = call.world.get(batches).filter(({ agent_id }) => agent_id === agent.id);
    return { data: { batches: mine.map(toBody) } };
  });
});
