import type { QuestionDraft } from './answer-drafts';

/** In a single choice, an option and a typed text replace each other; in a multiple choice both are kept. */
export function chooseLabel(draft: QuestionDraft, label: string, isMulti: boolean): QuestionDraft {
  const isSelected = draft.selected.includes(label);
  if (!isMulti) return { selected: isSelected ? [] : [label], custom: '' };
  return {
    ...draft,
    selected: isSelected ? draft.selected.filter((other) => other !== label) : [...draft.selected, label],
  };
}
export const writeCustom = (
  { selected }: QuestionDraft,
  custom: string,
  isMulti: boolean,
): QuestionDraft => ({ selected: isMulti ? selected : [], custom });
