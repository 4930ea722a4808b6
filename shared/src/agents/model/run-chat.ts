import type { AgentRecord } from './record';

/** The chat in which an agent's runs take place; none before the first run. */
export const chatOfAgent = ({
  audience_card,
  schedule_chat_id,
}: Pick<AgentRecord, 'audience_card' | 'schedule_chat_id'>): number | null =>
  audience_card?.primary_chat_id ?? schedule_chat_id ?? null;

/** Why no run begins in it now. */
export const STILL_ANSWERING = '当前对话还在回复，请稍后再开始找客';
