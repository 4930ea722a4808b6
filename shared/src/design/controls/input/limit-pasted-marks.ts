import { limitMarks } from '@/platform/limit-marks';

/** Limits the marks on one letter in text pasted into any field, before the browser has to lay them out. */
export function limitPastedMarks(): void {
  document.addEventListener(
    'paste',
    (event) => {
      if (!(event.target instanceof HTMLInputElement || event.target instanceof HTMLTextAreaElement)) return;
      const pasted = event.clipboardData?.getData('text/plain') ?? '';
      const text = limitMarks(pasted);
      if (text === pasted) return;
      event.preventDefault();
      event.stopPropagation();
      // Deprecated, but the only insertion that supports undo.
      document.execCommand('insertText', false, text);
    },
    { capture: true },
  );
}
