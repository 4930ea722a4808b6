import { useRef, useState } from 'react';

export interface Draft {
  text: string;
  onChange: (text: string) => void;
}

/**
 * What was typed into lists and not added yet, by the list's name. It waits while another mail is looked at; whoever goes on to
 * save or to leave means it to be in its list, so `addTo` puts it there.
 */
export function useDrafts() {
  const [texts, setTexts] = useState<Readonly<Record<string, string>>>({});
  // A word that an input method ends with the focus is there before it has been drawn.
  const latest = useRef(texts);
  const change = (next: typeof texts) => {
    latest.current = next;
    setTexts(next);
  };
  return {
    draftOf: (name: string): Draft => ({
      text: texts[name] ?? '',
      onChange: (text) => change({ ...latest.current, [name]: text }),
    }),
    hasText: () => Object.values(latest.current).some((text) => text.trim()),
    addTo(name: string, values: readonly string[]): string[] {
      const text = latest.current[name]?.trim();
      return text && !values.includes(text) ? [...values, text] : [...values];
    },
    clear: () => change({}),
  };
}
export type Drafts = ReturnType<typeof useDrafts>;
