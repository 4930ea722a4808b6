import { ACCOUNTS } from '../account/seed';
import { DAY, defineData, HOUR, merge } from '../core';
import samples from './agents.json?raw';
import { newAgent, type AgentRecord } from './records';

/**
 * Audiences and outreach assistants; the settings of an assistant are added to common ones. Some are special cases:
 * - 7 has the mail style of older agents, without a switch, and with a word limit.
 * - 8 and others separate countries with "、", although the editor uses commas.
 * - 9 belongs to a colleague; administrators can view it.
 * - 22 follows all prospects, in the buyers' time zone.
 * - 23 has an expired mailbox, which can be replaced, and mail texts in the older format.
 * - 24 works around the clock.
 * - 46 has runs whose chat has been deleted.
 */
export const agents = defineData('agents', ({ ago, read }): AgentRecord[] => {
  const { assistant, agents: all } = read(samples) as {
    assistant: AgentRecord['prompt_slots'];
    agents: (Pick<AgentRecord, 'id' | 'name' | 'agent_type' | 'avatar_url'> & Partial<AgentRecord>)[];
  };
  return all.map(({ prompt_slots = {}, ...agent }) => {
    const isAssistant = agent.agent_type === 'linkedin_outreach';
    return {
      ...newAgent(agent.id, ACCOUNTS.complete.user_id, ago(30 * DAY)),
      prompt_slots: isAssistant ? merge(assistant, prompt_slots) : prompt_slots,
      schedule_enabled: true,
      schedule_cron: isAssistant ? '0 9 * * 1-5' : '0 9 * * *',
      updated_at: ago(2 * HOUR),
      ...agent,
    };
  });
});
