import { useOptionalCreditStore } from '@/credit/store';
import { useOptionalStore } from '@/platform/use-optional-store';
import type { AskedQuestion } from './answer-interrupt';

/** A question as it stands by now: the free checks that it speaks of may have been used up elsewhere since it came. */
export function useQuestionNow<Question extends AskedQuestion>(question: Question): Question {
  const left = useOptionalStore(
    useOptionalCreditStore(),
    ({ backgroundCheckQuota: quota }) => (quota && !quota.is_enterprise ? quota.free_remaining : Infinity),
    Infinity,
  );
  const { payload } = question;
  const { free_remaining: told } = payload;
  return typeof told === 'number' && told > left
    ? { ...question, payload: { ...payload, free_remaining: left } }
    : question;
}
