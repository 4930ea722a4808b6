import type { AgentRecord } from '../../agents/records';
import { recordOrEmpty } from '../../core';
import { signatureOf, type Trade } from '../../trade/trade';
import { templatesOf } from '../config/template';
import { plainText } from '../texts/plain-text';

const savedSignature = ({ prompt_slots }: Pick<AgentRecord, 'prompt_slots'>): string => {
  const { signature } = recordOrEmpty(prompt_slots['email']);
  return typeof signature === 'string' ? signature : '';
};

/** The pictures of the assistant's saved signature, which stand below its lines. */
export const picturesOfAgent = (agent: Pick<AgentRecord, 'prompt_slots'>): string =>
  (savedSignature(agent).match(/<img\b[^>]*>/g) ?? []).join('');

/** The lines below "Best regards": the assistant's saved signature, else the names of the sender and the company. */
export function signatureOfAgent(agent: Pick<AgentRecord, 'prompt_slots'>, trade: Trade): string {
  const { sender_name: sender } = recordOrEmpty(agent.prompt_slots['sender']);
  const saved = plainText(savedSignature(agent));
  return (
    // Templates have no "Best regards" of their own.
    (templatesOf(agent).length ? saved : saved.replace(/^(?:best|kind) regards,?\s*/i, '')) ||
    signatureOf({ ...trade, ...(typeof sender === 'string' && sender ? { sender } : {}) })
  );
}
