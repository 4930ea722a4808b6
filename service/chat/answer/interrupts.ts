import type { ChatInterrupt, InterruptResumeValue } from '@/conversation/types';
import { HttpError } from '../../core';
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
function answerTexts(open: ChatInterrupt, answer: InterruptResumeValue): string[] {
  const { type, value } = answer;
  if (type === 'reject') return [];
  if (type === 'ask_user_batch') return Object.values(enteredIn(answer)).filter(Boolean);
  const selectedOption = open.options?.find((option) => String(option.value) === String(value));
  return [selectedOption?.label ?? String(value ?? '')].filter(Boolean);
}

/**
 * What the user has said in answer to these questions about his request, the latest first. Pressing the button of an offer says nothing
 * more about it, nor does a form about himself.
 */
export const answersIn = (questions: readonly (ChatInterrupt | null)[]): string[] =>
  questions.toReversed().flatMap((one) => {
    const answer = one?.resume_value;
    if (!one || !answer?.type || String(one.approval_id).startsWith('form:')) return [];
    const isOffer = one.options?.some(({ credit }) => credit !== undefined);
    return isOffer ? [] : answerTexts(one, answer).join('，');
  });

/** What the user has selected and entered in a form, by the ids of its questions. */
export function enteredIn({ value }: InterruptResumeValue): Record<string, string> {
  try {
    const { answers } = JSON.parse(String(value)) as {
      answers: { id: string | number; selected: string[]; custom?: string }[];
    };
    return Object.fromEntries(
      answers.map(({ id, selected, custom = '' }) => [id, [...selected, custom].filter(Boolean).join('，')]),
    );
  } catch {
    throw new HttpError(400, '回答的格式不正确');
  }
}
