import { hasInterruptResumeValue } from '../interrupts';
import type { ChatMessage } from '../types';

type Interrupts = ChatMessage['interrupts'];

/** Merges two copies of an answer's questions. A question that is answered in one copy is not asked again. */
export function mergeInterrupts(local: Interrupts, incoming: Interrupts): Interrupts {
  if (!local?.length || !incoming?.length) return incoming?.length ? incoming : local;
  const [longer, shorter] = incoming.length >= local.length ? [incoming, local] : [local, incoming];
  return longer.map((entry, index) =>
    hasInterruptResumeValue(entry) ? entry : (answeredAt(shorter, index) ?? entry),
  );
}
const answeredAt = (interrupts: NonNullable<Interrupts>, index: number) =>
  hasInterruptResumeValue(interrupts[index]) ? interrupts[index] : undefined;
