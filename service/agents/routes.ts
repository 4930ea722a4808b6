import { normalizeForSearch } from '@/platform/normalize-for-search';
import { runningTurn, stopTurn } from '../chat/answer/turns';
import { createdResponse, HttpError, newestBy, pageOf, remove, routes, type Call } from '../core';
import { poolTierOf } from '../outreach/pool-tier';
import { removePool } from '../outreach/pool/members';
import { searchText } from '../prospects/search';
import { toListedCompany } from '../prospects/response-bodies';
import { autofill } from './autofill';
import { addAgent, changeAgent, copyOf } from './change';
import { chatOfAgent, companiesOfAgent, runsOf } from './runs';
import { startSeededRuns } from './run-schedule';
import { agents } from './seed';
import { toAgentBody, toRunBody, toWorkspaceBody } from './response-bodies';
import { agentOf, ownAgentOf, visibleAgents } from './visible';

const toBody = (call: Call, agent = agentOf(call)) => ({ data: toAgentBody(call.world, agent) });

/** Creates an example agent, unless the user already has one of this type. */
function createDemo(call: Call, agent_type: 'acquisition' | 'linkedin_outreach', name: string) {
  const mine = call.world.ownedBy(agents, call.me);
  if (mine.some((agent) => agent.agent_type === agent_type)) return { created: false };
  const avatar_url = 'outreach_avatar_mimi';
  addAgent(call.world, { user_id: call.me, agent_type, name, avatar_url, description: '示例，可以随意修改' });
  return createdResponse({ created: true });
}

export default routes((on) => {
  on.get('/agents', (call) => {
    startSeededRuns(call.world, call.me);
    const type = call.query.get('agent_type');
    const member = call.query.get('specific_user_id');
    const listed = visibleAgents(call).filter(
      (agent) => (!type || agent.agent_type === type) && (!member || agent.user_id === member),
    );
    return {
      data: listed.toSorted(newestBy('created_at')).map((agent) => toAgentBody(call.world, agent)),
      pool_tier: poolTierOf(call),
    };
  });
  on.post('/agents', (call) => {
    const agent_type = call.text('agent_type') === 'linkedin_outreach' ? 'linkedin_outreach' : 'acquisition';
    if (!call.text('name')) throw new HttpError(400, '请填写名称');
    const agent = addAgent(call.world, { user_id: call.me, agent_type });
    return createdResponse(toBody(call, changeAgent(call, agent)));
  });
  on.get('/agents/:id', (call) => toBody(call));
  on.put('/agents/:id', (call) => toBody(call, changeAgent(call, ownAgentOf(call))));
  on.delete('/agents/:id', (call) => {
    const agent = ownAgentOf(call);
    removePool(call.world, agent.id);
    const chat = agent.agent_type === 'acquisition' && chatOfAgent(call.world, agent);
    const turn = chat && runningTurn(call.world, chat.id);
    if (turn) stopTurn(call.world, turn);
    remove(call.world.get(agents), (other) => other === agent);
    return { data: { id: agent.id } };
  });
  on.post('/agents/:id/copy', (call) =>
    createdResponse(toBody(call, copyOf(call.world, agentOf(call), call.me))),
  );
  on.post('/agents/acquisition-demo', (call) => createDemo(call, 'acquisition', '示例：寻找海外买家'));
  on.post('/agents/outreach-demo', (call) => createDemo(call, 'linkedin_outreach', 'Mimi'));
  on.post('/agents/preferences/autofill', autofill);

  on.get('/agents/:id/workspace-summary', (call) => ({ data: toWorkspaceBody(call.world, agentOf(call)) }));
  on.get('/agents/:id/runs', (call) => {
    const page = pageOf(call, runsOf(call.world, agentOf(call)));
    return { data: { ...page, items: page.items.map((run) => toRunBody(call.world, run)) } };
  });
  on.get('/agents/:id/results', (call) => {
    const q = normalizeForSearch(call.query.get('q'));
    const found = companiesOfAgent(call.world, agentOf(call), call.query.get('bucket') ?? 'current');
    const matching = found.filter((company) => searchText(call.world, company).includes(q));
    const page = pageOf(call, matching);
    return { data: { ...page, items: page.items.map((company) => toListedCompany(call.world, company)) } };
  });
});
