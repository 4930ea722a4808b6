import { useUnderWay } from '@/platform/under-way';
import { useOptionalComposerStores } from '../composer/use-composer-store';
import { EMPTY_DRAFT, useBegunAnswer, type AnswerDraft } from './answer-drafts';
import { answerInterrupt, type Answer, type AskedQuestion } from './answer-interrupt';

export interface Answering {
  draft: AnswerDraft;
  change(fields: Partial<AnswerDraft>): void;
  /** From the first press on, until the answer turns out to be refused. */
  isLocked: boolean;
  answer(answer: Answer): void;
}

/** What one card holds while it is being answered. */
export function useAnswering(question: AskedQuestion): Answering {
  const stores = useOptionalComposerStores();
  const name = `${question.chat_id}_${question.message_id}_${question.index}`;
  const begun = useBegunAnswer(name);
  const { value: draft = EMPTY_DRAFT } = begun;
  const { doing: isLocked = false, run } = useUnderWay(`answer ${name}`);
  return {
    draft,
    isLocked,
    change: (fields) => begun.save({ ...draft, ...fields }),
    answer(given) {
      if (!stores) return;
      void run(true, async () => {
        if (await answerInterrupt(stores, question, { ...given, remember: draft.remember })) begun.discard();
      });
    },
  };
}
