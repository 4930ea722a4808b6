import { recordOrEmpty } from '../../core';
import type { AgentRecord } from '../../agents/records';
import { SALES_TEAM, type Trade } from '../../trade/example';
import { missingInSignature, signatureOf } from '../texts/facts';
import { plainText } from '../texts/plain-text';

type Settings = Pick<AgentRecord, 'prompt_slots'>;

/** The lines below "Best regards": the assistant's saved signature, else the names of the sender and his company. */
export function signatureOfAgent(agent: Settings, trade: Trade): string {
  const { signature } = recordOrEmpty(agent.prompt_slots['email']);
  const sender = senderOf(agent, trade);
  const saved = typeof signature === 'string' ? plainText(signature).replace(SALES_TEAM, sender) : '';
  return saved && saved !== sender ? saved : signatureOf({ ...trade, sender });
}

/** The name under which an assistant signs: the one in its settings, or the user's. */
export function senderOf({ prompt_slots }: Settings, trade: Trade): string {
  const { sender_name: name } = recordOrEmpty(prompt_slots['sender']);
  return typeof name === 'string' && !['', SALES_TEAM].includes(name) ? name : trade.sender;
}

/** Whether an assistant without a saved signature does not know the name of the sender or of his company. */
export function lacksSignature(agent: Settings, trade: Trade): boolean {
  const known = { ...trade, sender: senderOf(agent, trade) };
  return missingInSignature(known).length > 0 && signatureOfAgent(agent, trade) === signatureOf(known);
}
