import { useRef, type KeyboardEvent } from 'react';
import { isComposing } from '../input';
import { findTypedOption } from './type-ahead';

const TYPING_MS = 800;

/** Jumps to the option that starts with the typed letters. */
export function useTypeAhead(
  labels: readonly string[],
  from: number,
  onFind: (index: number) => void,
): (event: KeyboardEvent) => void {
  const typed = useRef({ text: '', at: 0 });
  return (event) => {
    if (event.ctrlKey || event.metaKey || event.altKey || isComposing(event)) return;
    if (event.key.length !== 1 || event.key === ' ') return;
    const isContinued = event.timeStamp - typed.current.at < TYPING_MS;
    const text = (isContinued ? typed.current.text : '') + event.key;
    typed.current = { text, at: event.timeStamp };
    const index = findTypedOption(labels, text, from);
    if (index >= 0) onFind(index);
  };
}
