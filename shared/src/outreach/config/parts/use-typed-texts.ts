import { useRef, useState } from 'react';

/** The text in the input of a list, which has not been added to the list yet. */
export interface TypedText {
  text: string;
  onChange: (text: string) => void;
}

/**
 * Stores text that was typed into lists but not yet added, by the list's name. It survives switching between mails.
 * Before saving or leaving, `addTo` adds it to its list.
 */
export function useTypedTexts() {
  const [texts, setTexts] = useState<Readonly<Record<string, string>>>({});
  // On blur an input method may commit text that `addTo` needs before the next render.
  const latest = useRef(texts);
  const change = (next: typeof texts) => {
    latest.current = next;
    setTexts(next);
  };
  return {
    get: (name: string): TypedText => ({
      text: texts[name] ?? '',
      onChange: (text) => change({ ...latest.current, [name]: text }),
    }),
    hasAny: () => Object.values(latest.current).some((text) => text.trim()),
    addTo(name: string, values: readonly string[]): string[] {
      const text = latest.current[name]?.trim();
      return text && !values.includes(text) ? [...values, text] : [...values];
    },
    clear: () => change({}),
  };
}
