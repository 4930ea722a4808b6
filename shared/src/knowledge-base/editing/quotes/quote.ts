import type { EditRole } from '../roles';

/** A passage of a page, with the context that finds it again in a changed text. Offsets count UTF-16 units. */
export interface EditQuote {
  exact: string;
  /** The passage with line breaks and tabs, which `exact` does not contain. */
  lines?: string | undefined;
  prefix: string;
  suffix: string;
  headingId: string | null;
  headingText: string | null;
  /** Counts from 1; 0 before the first heading. */
  sectionOrder: number;
  startOffset: number;
  /** Exclusive. */
  endOffset: number;
  role: EditRole;
  /** "/wiki/….md" or "/deliverables/….md". */
  pagePath: string;
}

/** The passage with its line breaks. */
export const quotedText = ({ lines, exact }: EditQuote): string => lines ?? exact;

/** The unsent text and quotes. */
export interface EditDraft {
  text: string;
  quotes: readonly EditQuote[];
}
export const emptyDraft = (): EditDraft => ({ text: '', quotes: [] });
