import type { QuestionDraft } from './answer-drafts';

/** Of one choice there is one answer: an option or the user's own words. Several choices stand beside both. */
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
