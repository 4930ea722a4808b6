import { useRef, useState, type ChangeEvent, type CompositionEvent } from 'react';
import { setComposingField } from './composition';

type Field = HTMLInputElement | HTMLTextAreaElement;

/**
 * Merges the composed text with a value that changed during the composition, for example because a message that could
 * not be sent was put back in front of the text.
 */
function mergeComposedText({ value: composed }: Field, initialValue: string, currentValue: string): string {
  if (!currentValue.endsWith(initialValue)) return composed;
  return initialValue
    ? currentValue.slice(0, -initialValue.length) + composed
    : `${currentValue}\n${composed}`;
}

/**
 * Restores the caret when the caller corrects the typed text (digits only, for example): the browser moves it to the
 * end.
 */
function restoreCaret(field: Field): void {
  const { value: typed, selectionEnd: caret } = field;
  if (caret === null || caret === typed.length) return;
  const textAfterCaret = typed.slice(caret);
  // Runs when the corrected text is in the field, but before the next paint or input.
  queueMicrotask(() => {
    const { value } = field;
    if (value === typed || field !== document.activeElement) return;
    const position = value.endsWith(textAfterCaret)
      ? value.length - textAfterCaret.length
      : Math.min(caret, value.length);
    field.setSelectionRange(position, position);
  });
}

/**
 * Props for a controlled text field that supports input methods. Text is reported when its composition ends: lists are
 * not searched for unfinished input, and a caller that corrects the text does not interrupt the composition.
 */
export function useComposedText(value: string, onChangeText: (text: string) => void) {
  const [draft, setDraft] = useState<string | null>(null);
  const initialValue = useRef('');
  function endComposition(field: Field): void {
    setComposingField(null);
    setDraft(null);
    const isChanged = value !== initialValue.current && field instanceof HTMLTextAreaElement;
    const text = isChanged ? mergeComposedText(field, initialValue.current, value) : field.value;
    restoreCaret(field);
    if (text !== value) onChangeText(text);
  }
  return {
    value: draft ?? value,
    onCompositionStart: (event: CompositionEvent<Field>) => {
      setComposingField(event.currentTarget);
      initialValue.current = value;
      setDraft(event.currentTarget.value);
    },
    onCompositionEnd: (event: CompositionEvent<Field>) => endComposition(event.currentTarget),
    onChange: (event: ChangeEvent<Field>) => {
      const { currentTarget: field, nativeEvent } = event;
      if (draft !== null) {
        // Deleting or undoing the composed text ends the composition without a `compositionend` event.
        if ('isComposing' in nativeEvent && !nativeEvent.isComposing) endComposition(field);
        else setDraft(field.value);
        return;
      }
      restoreCaret(field);
      onChangeText(field.value);
    },
  };
}
