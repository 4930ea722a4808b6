import { defineDraft } from '@/core/auth/define-draft';

/** The unsent answer to one question of a batch. */
export interface QuestionDraft {
  selected: readonly string[];
  custom: string;
}
export interface AnswerDraft {
  text: string;
  remember: boolean;
  questions: Readonly<Record<string, QuestionDraft>>;
}

export const EMPTY_DRAFT: AnswerDraft = { text: '', remember: false, questions: {} };
export const EMPTY_QUESTION: QuestionDraft = { selected: [], custom: '' };

/**
 * Draft answers, stored by chat, message and question. "Remember today" is not restored: skipping later
 * approvals must be a fresh decision.
 */
export const useAnswerDraft = defineDraft<AnswerDraft>('answer', (draft) =>
  draft.text || Object.keys(draft.questions).length ? { ...draft, remember: false } : null,
);
