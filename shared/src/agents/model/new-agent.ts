import { ACQUISITION_AGENT, type AcquisitionAgent, type AgentCreateRequest } from './record';
import { SILENT_NOTIFICATION, type AgentScheduleUpdate } from './schedule';

/** An empty form; the user names the agent. */
export const buildDefaultCreateRequest = (): AgentCreateRequest => ({
  agent_type: ACQUISITION_AGENT,
  name: '',
  description: '',
  avatar_url: null,
  prompt_slots: {},
});

export const agentToCreateRequest = (agent: AcquisitionAgent): AgentCreateRequest => ({
  agent_type: agent.agent_type ?? ACQUISITION_AGENT,
  name: agent.name,
  description: agent.description ?? '',
  avatar_url: agent.avatar_url ?? null,
  prompt_slots: agent.prompt_slots ?? {},
});

/** Never changed in place: take a copy. */
export const EMPTY_SCHEDULE_FORM: AgentScheduleUpdate = {
  schedule_cron: '0 9 * * *',
  timezone: 'Asia/Shanghai',
  enabled: false,
  notify_on_complete: false,
  notification: SILENT_NOTIFICATION,
};
