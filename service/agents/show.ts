import { accountOf } from '../account/seed';
import type { World } from '../core/world';
import { hasLostMailbox } from '../outreach/mailboxes';
import { poolOf } from '../outreach/pool/members';
import { waitingIn } from '../outreach/pool/status';
import { merge } from './merge';
import type { AgentRecord } from './records';
import { runOf } from './runs';

function audienceCard(world: World, agent: AgentRecord) {
  const { chat, all, latest, isRunning, latestAt, target } = runOf(world, agent);
  const today = world.time().slice(0, 10);
  return {
    is_running: isRunning,
    customer_count: all.length,
    today_new_count: all.filter(({ created_at }) => created_at?.startsWith(today)).length,
    latest_run_at: latestAt,
    running_target_count: isRunning ? target : 0,
    running_found_count: isRunning ? latest.length : 0,
    primary_chat_id: chat?.id ?? null,
  };
}

export function showAgent(world: World, agent: AgentRecord) {
  const { org_id } = accountOf(world, agent.user_id);
  if (agent.agent_type === 'acquisition') {
    const audience_card = audienceCard(world, agent);
    return {
      ...agent,
      organization_id: org_id,
      has_pending_approval: false,
      audience_card,
      // Its chat may have been deleted; the next run opens another one.
      schedule_chat_id: audience_card.primary_chat_id,
    };
  }
  return {
    ...agent,
    // The configuration tells the same switch.
    prompt_slots: merge(agent.prompt_slots, {
      schedule: merge((agent.prompt_slots['schedule'] ?? {}) as Record<string, unknown>, {
        enabled: agent.schedule_enabled,
      }),
    }),
    organization_id: org_id,
    can_change_email_account: hasLostMailbox(world, agent),
    outreach_pool: { total: poolOf(world, agent.id).length },
    has_pending_approval: waitingIn(world, agent.id) > 0,
  };
}
