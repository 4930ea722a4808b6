import type { EditRole } from '../roles';

/** A passage of a page: what it says, and what helps to find it again in another text. Offsets count UTF-16 units. */
export interface EditQuote {
  exact: string;
  /** The same with the ends of its lines and cells, which `exact` has none of. */
  lines?: string | undefined;
  prefix: string;
  suffix: string;
  headingId: string | null;
  headingText: string | null;
  /** From 1; 0 before the first heading. */
  sectionOrder: number;
  startOffset: number;
  /** Exclusive. */
  endOffset: number;
  role: EditRole;
  /** "/wiki/….md" or "/deliverables/….md". */
  pagePath: string;
}

/** The passage as somebody reads it. */
export const wordsOf = ({ lines, exact }: EditQuote): string => lines ?? exact;

/** What has been typed and quoted but not sent. */
export interface EditDraft {
  text: string;
  quotes: readonly EditQuote[];
}
export const emptyDraft = (): EditDraft => ({ text: '', quotes: [] });
