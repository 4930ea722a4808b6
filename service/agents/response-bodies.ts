import type { AgentPromptSlots } from '@/agents/model/record';
import { accountOf } from '../account/seed';
import { dayOf, merge, type World } from '../core';
import { hasLostMailbox } from '../outreach/mailboxes';
import { poolOf } from '../outreach/pool/members';
import { countAwaiting } from '../outreach/pool/status';
import type { AgentRecord } from './records';
import type { AgentRun } from './run-records';
import { chatOfAgent, companiesOfAgent, companiesOfRuns, runsOf } from './runs';

function audienceCard(world: World, agent: AgentRecord) {
  const runs = runsOf(world, agent);
  const [run] = runs;
  const isRunning = run?.finished_at === null;
  const today = dayOf(world.time());
  const ofToday = runs.filter(({ started_at }) => dayOf(started_at) === today);
  return {
    is_running: isRunning,
    customer_count: companiesOfAgent(world, agent).length,
    today_new_count: companiesOfRuns(world, agent.user_id, ofToday).length,
    latest_run_at: run?.started_at ?? null,
    running_target_count: isRunning ? run.target : null,
    running_found_count: isRunning ? companiesOfRuns(world, agent.user_id, [run]).length : 0,
    // The chat may have been deleted; the next run creates a new one.
    primary_chat_id: chatOfAgent(world, agent)?.id ?? null,
  };
}

export const toRunBody = (world: World, run: AgentRun) => ({
  id: run.id,
  chat_id: run.chat_id,
  found_count: companiesOfRuns(world, run.user_id, [run]).length,
  finished_at: run.finished_at,
});

/** The agent's summary for its own screen; agrees with the card in the list. */
export function toWorkspaceBody(world: World, agent: AgentRecord) {
  const [run] = runsOf(world, agent);
  const slots = agent.prompt_slots as AgentPromptSlots;
  return {
    agent_id: agent.id,
    is_running: run?.finished_at === null,
    latest_run: run ? toRunBody(world, run) : null,
    target_lead_count: (run?.finished_at === null ? run.target : slots.run?.target_lead_count) ?? null,
    schedule_chat_id: chatOfAgent(world, agent)?.id ?? null,
    schedule_enabled: agent.schedule_enabled,
    total_companies: companiesOfAgent(world, agent).length,
  };
}

export function toAgentBody(world: World, agent: AgentRecord) {
  const organization_id = accountOf(world, agent.user_id).org_id;
  if (agent.agent_type === 'acquisition') {
    const audience_card = audienceCard(world, agent);
    return {
      ...agent,
      organization_id,
      has_pending_approval: false,
      audience_card,
      schedule_chat_id: audience_card.primary_chat_id,
    };
  }
  return {
    ...agent,
    // The configuration repeats the switch.
    prompt_slots: merge(agent.prompt_slots, { schedule: { enabled: agent.schedule_enabled } }),
    organization_id,
    can_change_email_account: hasLostMailbox(world, agent),
    outreach_pool: { total: poolOf(world, agent.id).length },
    has_pending_approval: countAwaiting(world, agent.id) > 0,
  };
}
