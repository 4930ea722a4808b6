import { useOptionalCreditStore } from '@/credit/store';
import { useOptionalStore } from '@/platform/use-optional-store';
import type { AskedQuestion } from './answer-interrupt';

/**
 * Updates the question's number of free checks: some may have been used elsewhere since it was asked. Enterprises have no such
 * number.
 */
export function useCurrentQuestion<Question extends AskedQuestion>(question: Question): Question {
  const freeNow = useOptionalStore(
    useOptionalCreditStore(),
    ({ backgroundCheckQuota: quota }) => (quota && !quota.is_enterprise ? quota.free_remaining : Infinity),
    Infinity,
  );
  const { payload } = question;
  const { free_remaining: freeWhenAsked } = payload;
  return typeof freeWhenAsked === 'number' && freeWhenAsked > freeNow
    ? { ...question, payload: { ...payload, free_remaining: freeNow } }
    : question;
}
