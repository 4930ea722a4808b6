import { useState, type ChangeEvent, type CompositionEvent } from 'react';
import { noteWord } from './composition';

type Field = HTMLInputElement | HTMLTextAreaElement;

/**
 * Text of a field whose value its owner holds. While an input method is still putting a word together the half-
 * written letters stay in the field; the owner hears of the word once it is there. So no list is searched for
 * half a syllable, and an owner that changes the text (digits only, say) cannot break the word being written.
 */
export function useComposedText(value: string, onChangeText: (text: string) => void) {
  const [draft, setDraft] = useState<string | null>(null);
  return {
    value: draft ?? value,
    onCompositionStart: (event: CompositionEvent<Field>) => {
      noteWord(event.currentTarget);
      setDraft(event.currentTarget.value);
    },
    onCompositionEnd: (event: CompositionEvent<Field>) => {
      noteWord(null);
      setDraft(null);
      if (event.currentTarget.value !== value) onChangeText(event.currentTarget.value);
    },
    onChange: (event: ChangeEvent<Field>) => {
      if (draft === null) onChangeText(event.currentTarget.value);
      else setDraft(event.currentTarget.value);
    },
  };
}
