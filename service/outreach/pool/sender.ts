import { recordOrEmpty } from '../../agents/merge';
import type { AgentRecord } from '../../agents/records';
import type { World } from '../../core/world';
import { tradeOf } from '../../trade/trade';
import { plainText } from '../texts/plain-text';

/** The lines below "Best regards": the assistant's saved signature, else the sender's name. */
export function signatureOf({ prompt_slots }: AgentRecord, sender: string): string {
  const { signature } = recordOrEmpty(prompt_slots['email']);
  return (typeof signature === 'string' && plainText(signature)) || sender;
}

/** The name under which an assistant signs: the one in its settings, or the user's. */
export function senderOf(world: World, { prompt_slots, user_id }: AgentRecord): string {
  const { sender_name } = recordOrEmpty(prompt_slots['sender']);
  return typeof sender_name === 'string' && sender_name ? sender_name : tradeOf(world, user_id).sender;
}
