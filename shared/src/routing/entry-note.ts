/**
 * What a page is about, noted in its entry of the browser's history. Phones throw away a page whose user looks at another
 * app, and load its address anew.
 */
export const readEntryNote = (name: string): unknown =>
  (window.history.state as Record<string, unknown> | null)?.[name];

export const writeEntryNote = (name: string, note: unknown): void =>
  window.history.replaceState({ ...window.history.state, [name]: note }, '');
