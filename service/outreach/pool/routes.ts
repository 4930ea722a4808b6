import type { AgentRecord } from '../../agents/records';
import { agentOf } from '../../agents/visible';
import { HttpError, pageOf, routes, type Call } from '../../core';
import { newChat } from '../../chat/records';
import { chats } from '../../chat/seed';
import { detailedCompany } from '../../prospects/response-bodies';
import { MEMBER_ACTIONS } from './actions';
import { poolFilter } from './filter';
import { companyOfMember, findMember, poolOf } from './members';
import { toMemberOverview } from './overview';
import { toMemberBody } from './response-bodies';

const MEMBER = '/agents/:id/outreach-pool/members/:company';

function requestedMember(call: Call) {
  const agent = agentOf(call);
  const member = findMember(call.world, agent.id, Number(call.params['company']));
  if (!member) throw new HttpError(404, '该公司不在触达池中');
  return { agent, member };
}

/** Returns the chat for changing one thing. It is created once and hidden from chat lists. */
function revisionChat(call: Call, agent: AgentRecord, revises: string, name: string) {
  const all = call.world.get(chats);
  let chat = all.find((existing) => existing.revises === revises && existing.user_id === call.me);
  if (!chat) {
    chat = newChat(call.world.nextId('chat'), call.me, name, call.world.time());
    Object.assign(chat, { agent_id: agent.id, revises });
    all.push(chat);
  }
  return { data: { chat_id: chat.id, name: chat.name, user_id: chat.user_id } };
}

export default routes((on) => {
  on.get('/agents/:id/outreach-pool', (call) => {
    const matching = poolOf(call.world, agentOf(call).id).filter(poolFilter(call));
    const { items, total } = pageOf(call, matching, 20, 200);
    return { data: { items: items.map((member) => toMemberBody(call.world, member)), total } };
  });
  on.get(MEMBER, (call) => {
    const { member } = requestedMember(call);
    const company = companyOfMember(call.world, member);
    return {
      data: {
        ...(company ? detailedCompany(call.world, company) : {}),
        ...toMemberBody(call.world, member),
        overview: toMemberOverview(call.world, member),
      },
    };
  });
  for (const [name, act] of Object.entries(MEMBER_ACTIONS))
    on.post(`${MEMBER}/${name.replaceAll('_', '-')}`, (call) => {
      const { agent, member } = requestedMember(call);
      act(call.world, agent, member, {
        reason: call.text('reason'),
        tags: call.list('company_tag_ids').map(Number),
      });
      return { data: toMemberBody(call.world, member) };
    });
  on.post(`${MEMBER}/revision-chat`, (call) => {
    const { agent, member } = requestedMember(call);
    const company = call.text('display_name') || companyOfMember(call.world, member)?.display_name;
    return revisionChat(call, agent, `mission ${member.id}`, `调整 ${company}`);
  });
  on.post('/agents/:id/outreach-config-chat', (call) => {
    const agent = agentOf(call);
    return revisionChat(call, agent, `assistant ${agent.id}`, `配置 ${agent.name}`);
  });
  on.post('/agents/:id/outreach-pool/status', (call) => {
    const agent = agentOf(call);
    const selected = call
      .list('company_basic_ids')
      .flatMap((id) => findMember(call.world, agent.id, Number(id)) ?? []);
    const act = MEMBER_ACTIONS[call.text('status') === 'paused' ? 'pause' : 'resume'];
    for (const member of selected) act(call.world, agent, member);
    return { data: selected.map(({ company_basic_id }) => ({ company_basic_id })) };
  });
});
