import { hasInterruptResumeValue } from '../interrupts';
import type { ChatMessage } from '../types';

type Interrupts = ChatMessage['interrupts'];

/** Merges two copies of an answer's questions. A question that is answered in one copy is not asked again. */
export function mergeInterrupts(held: Interrupts, sent: Interrupts): Interrupts {
  if (!held?.length || !sent?.length) return sent?.length ? sent : held;
  const [more, less] = sent.length >= held.length ? [sent, held] : [held, sent];
  return more.map((entry, index) =>
    hasInterruptResumeValue(entry) ? entry : (answeredAt(less, index) ?? entry),
  );
}
const answeredAt = (interrupts: NonNullable<Interrupts>, at: number) =>
  hasInterruptResumeValue(interrupts[at]) ? interrupts[at] : undefined;
