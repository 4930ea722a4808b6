import type { ChatInterrupt, InterruptResumeValue } from '@/conversation/types';
import { HttpError } from '../../core/responses';
import type { StoredMessage } from '../records';

/** Stores the answer to a question, after which its message goes on. Returns what was chosen or written. */
export function takeAnswer(
  message: StoredMessage,
  open: ChatInterrupt,
  answer: InterruptResumeValue,
  time: string,
): string[] {
  const words = wordsOf(open, answer);
  const earlier = (message.interrupts ?? []).reduce((sum, other) => sum + (other?.start_index ?? 0), 0);
  open.start_index = message.message.length - earlier;
  open.resume_value = answer;
  open.resumed_at = time;
  message.thinking = true;
  message.isGenerating = true;
  delete message.thinking_seconds;
  return words;
}

/** Nothing for a refusal. */
function wordsOf(open: ChatInterrupt, { type, value }: InterruptResumeValue): string[] {
  if (type === 'reject') return [];
  if (type !== 'ask_user_batch') {
    const chosen = open.options?.find((option) => String(option.value) === String(value));
    return [chosen?.label ?? String(value ?? '')].filter(Boolean);
  }
  try {
    const { answers } = JSON.parse(String(value)) as { answers: { selected: string[]; custom?: string }[] };
    return answers.flatMap(({ selected, custom }) => [...selected, custom ?? '']).filter(Boolean);
  } catch {
    throw new HttpError(400, '回答的格式不正确');
  }
}
