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
const EMPTY_DRAFT: AnswerDraft = { text: '', remember: false, questions: {} };
export const EMPTY_QUESTION: QuestionDraft = { selected: [], custom: '' };

/** By chat, message and question: a half-written answer outlives a look into another chat, or a refusal. */
const drafts = new Map<string, AnswerDraft>();
export const readDraft = (key: string): AnswerDraft => drafts.get(key) ?? EMPTY_DRAFT;
export const writeDraft = (key: string, draft: AnswerDraft): void => void drafts.set(key, draft);
export const dropDraft = (key: string): void => void drafts.delete(key);
