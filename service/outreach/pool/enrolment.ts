import { agentOf } from '../../agents/visible';
import type { AgentRecord } from '../../agents/records';
import { HttpError, json, routes, type Call, type World } from '../../core';
import { companiesOf } from '../../prospects/seed';
import { addToPool, removeFromPool, findMember } from './members';
import { reachableContacts } from './reachable-contacts';

/** Maximum number of companies per request. */
const MAX_STARTED = 20;

const idsOf = (call: Call) => [...new Set(call.list('company_basic_ids').map(Number))];
const findCompany = (world: World, agent: AgentRecord, id: number) =>
  companiesOf(world, agent.user_id).find((company) => company.id === id && !company.deleted_at);

/** Adds a company to the pool, or returns the reason for refusing. Current members stay unchanged. */
function add(call: Call, agent: AgentRecord, company_basic_id: number) {
  const company = findCompany(call.world, agent, company_basic_id);
  const refuse = (detail: string) => ({ company_basic_id, action: 'rejected', detail });
  if (!company) return refuse('not_found');
  if (!reachableContacts(company).length)
    return refuse(company.key_contact.length ? 'no_key_contact_email' : 'no_key_contact');
  const currentAgentId = company.outreach_agent_id;
  if (currentAgentId === agent.id && findMember(call.world, agent.id, company.id)?.left === null)
    return { company_basic_id, action: 'unchanged' };
  if (currentAgentId && currentAgentId !== agent.id) {
    if (call.text('move_policy') !== 'move') return refuse('in_other_pool');
    const previous = findMember(call.world, currentAgentId, company.id);
    if (previous) removeFromPool(call.world, previous, 'exited');
  }
  addToPool(call.world, agent, company);
  return { company_basic_id, action: currentAgentId ? 'moved' : 'added' };
}

/** Starts the outreach to a company of the pool; has no effect when it has started already. */
function start(call: Call, agent: AgentRecord | undefined, company_basic_id: number) {
  const fail = (error: string) => ({ company_basic_id, ok: false, error });
  if (!Number.isInteger(company_basic_id) || company_basic_id <= 0) return fail('invalid_company_basic_id');
  const company = agent && findCompany(call.world, agent, company_basic_id);
  const member = agent && findMember(call.world, agent.id, company_basic_id);
  if (!company || !member || member.left) return fail('company_access_denied');
  if (!reachableContacts(company).some(({ email_status }) => email_status !== 'invalid'))
    return fail(company.key_contact.length ? 'no_contact_email' : 'no_contacts');
  member.started_at ??= call.world.time();
  return { company_basic_id, ok: true };
}

export default routes((on) => {
  on.post('/agents/:id/outreach-pool/members', (call) => {
    const agent = agentOf(call);
    return { data: idsOf(call).map((id) => add(call, agent, id)) };
  });
  on.delete('/agents/:id/outreach-pool/members', (call) => {
    const agent = agentOf(call);
    const removed = idsOf(call).flatMap((id) => {
      const member = findMember(call.world, agent.id, id);
      if (!member || member.left) return [];
      removeFromPool(call.world, member, 'exited');
      return [{ company_basic_id: id, action: 'removed' }];
    });
    return { data: removed };
  });
  on.post('/mission/workflows/batch', (call) => {
    const ids = idsOf(call);
    if (!ids.length) throw new HttpError(400, '请选择要启动的公司');
    if (ids.length > MAX_STARTED) throw new HttpError(400, `每次最多启动 ${MAX_STARTED} 家公司`);
    const agent = agentOf(call, call.number('agent_id', 0));
    const items = ids.map((id) => start(call, agent, id));
    return json({ items }, items.every(({ ok }) => ok) ? 200 : 207);
  });
});
