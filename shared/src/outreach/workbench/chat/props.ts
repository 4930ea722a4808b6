/** A tab of the side panel; contains `EmbeddedChat` (`conversation/slots.ts`). */
export interface OutreachAgentChatContentProps {
  /** 0 for a chat without an assistant. */
  agentId: number;
  /** "acquire": the chat searches for new customers, who can be added to the pool. */
  mode: 'assistant' | 'acquire';
}
export interface OutreachAcquireJoinCardProps {
  companies: readonly { id: number }[];
  agentId: number;
  /** Identifies the companies of one message, so that they are offered once. */
  batchKey: string;
  /** The assistant belongs to a colleague. */
  readOnly: boolean;
}
