import type { ChatInterrupt, InterruptResumeValue } from '@/conversation/types';
import { HttpError } from '../../core/responses';
import type { StoredMessage } from '../records';

/** Stores the answer to a question, so that its message can continue. Returns the selected or entered texts. */
export function storeAnswer(
  message: StoredMessage,
  question: ChatInterrupt,
  answer: InterruptResumeValue,
  time: string,
): string[] {
  const texts = answerTexts(question, answer);
  const earlier = (message.interrupts ?? []).reduce((sum, other) => sum + (other?.start_index ?? 0), 0);
  question.start_index = message.message.length - earlier;
  question.resume_value = answer;
  question.resumed_at = time;
  message.thinking = true;
  message.isGenerating = true;
  delete message.thinking_seconds;
  return texts;
}

/** Returns no texts when the user rejected the question. */
export function answerTexts(open: ChatInterrupt, answer: InterruptResumeValue): string[] {
  const { type, value } = answer;
  if (type === 'reject') return [];
  if (type === 'ask_user_batch') return answersOfBatch(answer).flatMap(({ texts }) => texts);
  const selectedOption = open.options?.find((option) => String(option.value) === String(value));
  return [selectedOption?.label ?? String(value ?? '')].filter(Boolean);
}

/** The selected and entered texts for each question of a form. */
function answersOfBatch({ value }: InterruptResumeValue): { id: string; texts: string[] }[] {
  try {
    const { answers } = JSON.parse(String(value)) as {
      answers: { id: string | number; selected: string[]; custom?: string }[];
    };
    return answers.map(({ id, selected, custom = '' }) => ({
      id: String(id),
      texts: [...selected, custom].filter(Boolean),
    }));
  } catch {
    throw new HttpError(400, '回答的格式不正确');
  }
}

/** What the user has entered in a form, by the ids of its questions. */
export const enteredIn = (answer: InterruptResumeValue): Record<string, string> =>
  Object.fromEntries(answersOfBatch(answer).map(({ id, texts }) => [id, texts.join(' ')]));
