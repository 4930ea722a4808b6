import type { AgentRecord } from './record';

/** The chat of an agent's runs; null before the first one, and after the chat was deleted. */
export const chatOfAgent = ({
  audience_card,
  schedule_chat_id,
}: Pick<AgentRecord, 'audience_card' | 'schedule_chat_id'>): number | null =>
  audience_card?.primary_chat_id ?? schedule_chat_id ?? null;

/** The agent with another chat for its runs, or none. */
export const withChat = <Slots>(agent: AgentRecord<Slots>, chatId: number | null): AgentRecord<Slots> => ({
  ...agent,
  schedule_chat_id: chatId,
  audience_card: { ...agent.audience_card, primary_chat_id: chatId },
});

/** Shown when a run cannot start because the chat is still answering. */
export const STILL_ANSWERING = '当前对话还在回复，请稍后再开始找客';
