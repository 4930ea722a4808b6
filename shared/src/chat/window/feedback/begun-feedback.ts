import type { MessageId } from '@/conversation/types';
import type { KbQuality } from './feedback-copy';

export interface BegunFeedback {
  choice: KbQuality | null;
  comment: string;
}

/** By answer: its card goes with the row and with a newer answer, and comes back as it was left. */
const begun = new Map<MessageId, BegunFeedback>();
export const readBegun = (id: MessageId): BegunFeedback | undefined => begun.get(id);
export const keepBegun = (id: MessageId, feedback: BegunFeedback): void => void begun.set(id, feedback);
export const dropBegun = (id: MessageId): void => void begun.delete(id);
