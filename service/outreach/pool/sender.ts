import type { AgentRecord } from '../../agents/records';
import { recordOrEmpty, type World } from '../../core';
import { signatureOf, tradeOf, type Trade } from '../../trade/trade';
import { mailboxOf } from '../mailboxes';
import { plainText } from '../texts/plain-text';

/** The lines below "Best regards": the assistant's saved signature, else the names of the sender and his company. */
export function signatureOfAgent({ prompt_slots }: Pick<AgentRecord, 'prompt_slots'>, trade: Trade): string {
  const { signature } = recordOrEmpty(prompt_slots['email']);
  const { sender_name: sender } = recordOrEmpty(prompt_slots['sender']);
  const saved = typeof signature === 'string' ? plainText(signature) : '';
  return saved || signatureOf({ ...trade, ...(typeof sender === 'string' && sender ? { sender } : {}) });
}

/** What an assistant's mails say about the user. Without names they are signed with the address of the mailbox. */
export function senderOf(world: World, agent: AgentRecord): Trade {
  const trade = tradeOf(world, agent.user_id);
  if (trade.sender || trade.company) return trade;
  return { ...trade, sender: mailboxOf(world, agent)?.email_address ?? '' };
}
