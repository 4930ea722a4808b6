import { useRef, useState } from 'react';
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
  const begun = useBegunAnswer(`${question.chat_id}_${question.message_id}_${question.index}`);
  const { value: draft = EMPTY_DRAFT } = begun;
  const [isLocked, setIsLocked] = useState(false);
  // Two presses can come before the first one has been drawn.
  const lock = useRef(false);
  const setLock = (on: boolean) => {
    lock.current = on;
    setIsLocked(on);
  };
  return {
    draft,
    isLocked,
    change: (fields) => begun.keep({ ...draft, ...fields }),
    answer(given) {
      if (lock.current || !stores) return;
      setLock(true);
      void answerInterrupt(stores, question, { ...given, remember: draft.remember }).then((isTaken) => {
        if (isTaken) begun.drop();
        setLock(false);
      });
    },
  };
}
