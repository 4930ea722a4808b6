/** One tab beside the workbench; it draws `EmbeddedChat` (`conversation/slots.ts`). */
export interface OutreachAgentChatContentProps {
  agentId: number;
  /** "acquire": the chat looks for new customers, and those it finds can join the pool. */
  mode: 'assistant' | 'acquire';
}
export interface OutreachAcquireJoinCardProps {
  companies: readonly { id: number }[];
  agentId: number | null;
  /** Names the companies of one message: they are offered once. */
  batchKey: string;
  readOnly?: boolean;
}
