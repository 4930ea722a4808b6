import { useRef, useState, type ChangeEvent, type CompositionEvent } from 'react';
import { noteWord } from './composition';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** What the owner has put in front of a text meanwhile is not written over by the word: a refused message, say. */
function withWord({ value: written }: Field, begun: string, now: string): string {
  if (!now.endsWith(begun)) return written;
  return begun ? now.slice(0, -begun.length) + written : `${now}\n${written}`;
}

/** Where the owner makes another text of what was typed (digits only, say), the browser would send the caret to its end. */
function keepCaret(field: Field): void {
  const { value: typed, selectionEnd: caret } = field;
  if (caret === null || caret === typed.length) return;
  const behind = typed.slice(caret);
  // By then the owner's text stands in the field, and nothing has been drawn or typed yet.
  queueMicrotask(() => {
    const { value } = field;
    if (value === typed || field !== document.activeElement) return;
    const place = value.endsWith(behind) ? value.length - behind.length : Math.min(caret, value.length);
    field.setSelectionRange(place, place);
  });
}

/**
 * Text of a field whose value its owner holds. While an input method is still putting a word together the half-
 * written letters stay in the field; the owner hears of the word once it is there. So no list is searched for
 * half a syllable, and an owner that changes the text (digits only, say) cannot break the word being written.
 */
export function useComposedText(value: string, onChangeText: (text: string) => void) {
  const [draft, setDraft] = useState<string | null>(null);
  const begun = useRef('');
  function endWord(field: Field): void {
    noteWord(null);
    setDraft(null);
    const isChanged = value !== begun.current && field instanceof HTMLTextAreaElement;
    const text = isChanged ? withWord(field, begun.current, value) : field.value;
    keepCaret(field);
    if (text !== value) onChangeText(text);
  }
  return {
    value: draft ?? value,
    onCompositionStart: (event: CompositionEvent<Field>) => {
      noteWord(event.currentTarget);
      begun.current = value;
      setDraft(event.currentTarget.value);
    },
    onCompositionEnd: (event: CompositionEvent<Field>) => endWord(event.currentTarget),
    onChange: (event: ChangeEvent<Field>) => {
      const { currentTarget: field, nativeEvent } = event;
      if (draft !== null) {
        // A word that is deleted or undone while it is being written ends without its event.
        if ('isComposing' in nativeEvent && !nativeEvent.isComposing) endWord(field);
        else setDraft(field.value);
        return;
      }
      keepCaret(field);
      onChangeText(field.value);
    },
  };
}
