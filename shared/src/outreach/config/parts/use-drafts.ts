import { useState } from 'react';

export interface Draft {
  text: string;
  onChange: (text: string) => void;
}

/** What was typed into lists and not added yet, by the list's name: it waits while another mail is looked at. */
export function useDrafts(): (name: string) => Draft {
  const [texts, setTexts] = useState<Record<string, string>>({});
  return (name) => ({
    text: texts[name] ?? '',
    onChange: (text) => setTexts((known) => ({ ...known, [name]: text })),
  });
}
