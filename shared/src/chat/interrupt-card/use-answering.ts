import { usePendingAction } from '@/platform/pending-action';
import { useOptionalComposerStores } from '../composer/use-composer-store';
import { EMPTY_DRAFT, useAnswerDraft, type AnswerDraft } from './answer-drafts';
import { answerInterrupt, type Answer, type AskedQuestion } from './answer-interrupt';

export interface Answering {
  draft: AnswerDraft;
  change(fields: Partial<AnswerDraft>): void;
  /** From the first press until the service has accepted or refused the answer. */
  isLocked: boolean;
  answer(answer: Answer): void;
}

/** Moves the focus from the text box back to the question above it. */
function focusOpenQuestion(): void {
  if (document.activeElement?.matches('textarea'))
    document.querySelector<HTMLElement>('[data-open-question]')?.focus({ preventScroll: true });
}

/** State of one question card while the user answers it. */
export function useAnswering(question: AskedQuestion): Answering {
  const stores = useOptionalComposerStores();
  const name = `${question.chat_id}_${question.message_id}_${question.index}`;
  const storedDraft = useAnswerDraft(name);
  const { value: draft = EMPTY_DRAFT } = storedDraft;
  const { pending: isLocked = false, run } = usePendingAction(`answer ${name}`);
  return {
    draft,
    isLocked,
    change: (fields) => storedDraft.save({ ...draft, ...fields }),
    answer(chosenAnswer) {
      if (!stores) return;
      const getText = () => stores.navigation.getState().chatInput;
      const text = getText();
      void run(true, async () => {
        if (await answerInterrupt(stores, question, { ...chosenAnswer, storePreference: draft.remember }))
          storedDraft.discard();
        // The text box has taken the focus of the answered question; Enter would now send the draft in it.
        else if (getText() === text) requestAnimationFrame(focusOpenQuestion);
      });
    },
  };
}
