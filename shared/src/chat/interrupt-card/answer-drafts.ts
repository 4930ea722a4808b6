import { defineDraft } from '@/core/auth/define-draft';

/** What has been chosen and written for one question, before it is answered. */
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

/** By chat, message and question. After a restart it is chosen anew whether a charge needs no question any more. */
export const useBegunAnswer = defineDraft<AnswerDraft>('answer', (draft) =>
  draft.text || Object.keys(draft.questions).length ? { ...draft, remember: false } : null,
);
