import type { AgentRecord } from '../../agents/records';
import { recordOrEmpty, type World } from '../../core';
import { signatureOf, tradeOf, type Trade } from '../../trade/trade';
import { templatesOf } from '../config/template';
import { plainText } from '../texts/plain-text';

/** The lines below "Best regards": the assistant's saved signature, else the names of the sender and his company. */
export function signatureOfAgent({ prompt_slots }: Pick<AgentRecord, 'prompt_slots'>, trade: Trade): string {
  const { signature } = recordOrEmpty(prompt_slots['email']);
  const { sender_name: sender } = recordOrEmpty(prompt_slots['sender']);
  const saved = typeof signature === 'string' ? plainText(signature) : '';
  return saved || signatureOf({ ...trade, ...(typeof sender === 'string' && sender ? { sender } : {}) });
}

/** What a user must do before an assistant can write for him; undefined if nothing is missing. */
export const missingDetails = (
  world: World,
  agent: Pick<AgentRecord, 'user_id' | 'prompt_slots'>,
): string | undefined =>
  tradeOf(world, agent.user_id).isUnknown && !templatesOf(agent).length
    ? '邮件里要写你的产品和署名。请先在对话里说“填写我的资料”，填一次就行。'
    : undefined;
