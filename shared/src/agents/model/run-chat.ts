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

export const STILL_ANSWERING = '当前对话还在回复，请稍后再开始找客';
/** Why a run cannot start while the chat is answering. A run may have been started in another window or on another device. */
export const notStartedText = (isRunning: boolean | undefined): string =>
  isRunning ? '该客群正在找客，没有重复开始' : STILL_ANSWERING;
