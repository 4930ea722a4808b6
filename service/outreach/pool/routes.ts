import { agentOf } from '../../agents/visible';
import { Refusal } from '../../core/answers';
import type { Call } from '../../core/call';
import { pageOf } from '../../core/resource';
import type { Routes } from '../../core/router';
import { chats, newChat } from '../../chat/seed';
import { detailedCompany } from '../../prospects/show';
import { batchRoutes } from './batches';
import { decisionRoutes } from './decisions';
import { pause, resume, returnToSea, takeOver } from './deeds';
import { enrolmentRoutes } from './enrolment';
import { fillRoutes } from './fill';
import { fits } from './filter';
import { companyOfMember, memberOf, poolOf } from './members';
import { overviewOf } from './overview';
import { showMember } from './show';
import { workflowRoutes } from './workflows';

const MEMBER = '/agents/:id/outreach-pool/members/:company';

function memberAt(call: Call) {
  const agent = agentOf(call);
  const member = memberOf(call.world, agent.id, Number(call.params['company']));
  if (!member) throw new Refusal(404, '该公司不在触达池中');
  return { agent, member };
}
const tags = (call: Call) => call.list('company_tag_ids').map(Number);

/** The chat in which the plan of one company is changed. It is one and the same, and no list shows it. */
function revisionChat(call: Call) {
  const { member, agent } = memberAt(call);
  const name = `调整 ${call.text('display_name') || companyOfMember(call.world, member)?.display_name}`;
  const known = call.world.get(chats).find((chat) => chat.revises_mission === member.id);
  if (known) return { data: { chat_id: known.id, name: known.name, user_id: known.user_id } };
  const record = { id: call.world.nextId('chat'), user_id: call.me, name };
  const chat = { ...newChat(record, call.world.time()), agent_id: agent.id, revises_mission: member.id };
  call.world.get(chats).push(chat);
  return { data: { chat_id: chat.id, name, user_id: call.me } };
}

export function poolRoutes(on: Routes): void {
  enrolmentRoutes(on);
  workflowRoutes(on);
  decisionRoutes(on);
  batchRoutes(on);
  fillRoutes(on);
  on.get('/agents/:id/outreach-pool', (call) => {
    const matching = poolOf(call.world, agentOf(call).id).filter(fits(call));
    const { items, total } = pageOf(call, matching, 20, 200);
    return { data: { items: items.map((member) => showMember(call.world, member)), total } };
  });
  on.get(MEMBER, (call) => {
    const { member } = memberAt(call);
    const company = companyOfMember(call.world, member);
    return {
      data: {
        ...(company ? detailedCompany(call.world, company) : {}),
        ...showMember(call.world, member),
        strategy_history: [],
        overview: overviewOf(call.world, member),
      },
    };
  });
  on.post(`${MEMBER}/pause`, (call) => {
    const { member } = memberAt(call);
    pause(call.world, member);
    return { data: showMember(call.world, member) };
  });
  on.post(`${MEMBER}/resume`, (call) => {
    const { member } = memberAt(call);
    resume(member);
    return { data: showMember(call.world, member) };
  });
  on.post(`${MEMBER}/human-takeover`, (call) => {
    const { member } = memberAt(call);
    takeOver(call.world, member, tags(call));
    return { data: showMember(call.world, member) };
  });
  on.post(`${MEMBER}/return-to-sea`, (call) => {
    const { agent, member } = memberAt(call);
    returnToSea(call.world, agent, member, call.text('reason'), tags(call));
    return { data: showMember(call.world, member) };
  });
  on.post(`${MEMBER}/revision-chat`, revisionChat);
  on.post('/agents/:id/outreach-pool/status', (call) => {
    const agent = agentOf(call);
    const concerned = call
      .list('company_basic_ids')
      .flatMap((id) => memberOf(call.world, agent.id, Number(id)) ?? []);
    for (const member of concerned)
      if (call.text('status') === 'paused') pause(call.world, member);
      else resume(member);
    return { data: concerned.map(({ company_basic_id }) => ({ company_basic_id })) };
  });
}
