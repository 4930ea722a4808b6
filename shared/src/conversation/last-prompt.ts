import type { ComposerQuote, FileReference } from './types';

/** What a button has put into the text box last. As long as nobody has changed it, the next prompt takes its place. */
export const lastPrompt = {
  text: '',
  isQuestion: false,
  /** What a question brought along. */
  quotes: [] as ComposerQuote[],
  references: [] as FileReference[],
};
