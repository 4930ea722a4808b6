import type { ChatInterrupt, InterruptOption, InterruptResumeValue } from '@/conversation/types';
import { HttpError } from '../../core';
import type { StoredMessage } from '../records';
import { DECLINED } from '../scripts/offer';
import { says } from '../scripts/wordings';

const declines = ({ value }: InterruptOption) => value === DECLINED || value === 1;

/** Whether words say yes to work that costs points, which only its button starts. */
export const needsButton = (
  { options = [] }: ChatInterrupt,
  { type, value }: InterruptResumeValue,
): boolean => type === 'text_input' && Boolean(options[0]?.credit) && says('yes', String(value).trim());

/** Takes words as the option that they mean: "可以" as the first, "不用了" as the one that starts nothing. */
export function chooseInWords({ options = [] }: ChatInterrupt, answer: InterruptResumeValue) {
  const text = answer.type === 'text_input' ? String(answer.value).trim() : '';
  const accepts = says('yes', text) && !options[0]?.credit;
  const option = options.find(
    (one, at) => (one.label === text && !one.credit) || (at ? declines(one) && says('no', text) : accepts),
  );
  return option ? { ...answer, type: 'selection' as const, value: option.value ?? null } : answer;
}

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
