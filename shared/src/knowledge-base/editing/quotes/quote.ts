import type { EditRole } from '../roles';
import type { TextRange } from './article-text';

/** A passage of a text, with the context that finds it again after the text has changed. */
export interface EditAnchor extends TextRange {
  exact: string;
  /** The passage with line breaks and tabs, which `exact` does not contain. */
  lines?: string | undefined;
  prefix: string;
  suffix: string;
  headingText: string | null;
  /** Counts from 1; 0 before the first heading. */
  sectionOrder: number;
}

/** A quoted or highlighted passage of a page. */
export interface EditQuote extends EditAnchor {
  role: EditRole;
  /** "/wiki/….md" or "/deliverables/….md". */
  pagePath: string;
}

/** The passage with its line breaks. */
export const quotedText = ({ lines, exact }: EditQuote): string => lines ?? exact;

export const sameQuote = (a: EditQuote, b: EditQuote): boolean =>
  a.pagePath === b.pagePath &&
  a.startOffset === b.startOffset &&
  a.endOffset === b.endOffset &&
  a.exact === b.exact;

export function sectionLabelOf({ headingText, sectionOrder }: EditQuote): string {
  if (!headingText) return '页面开头';
  return sectionOrder > 0 ? `第 ${sectionOrder} 节「${headingText}」` : `「${headingText}」`;
}

const CHIP_CHARS = 16;
/** The label of a quote above the text field. */
export function quoteChipLabel(quote: EditQuote): string {
  const text = quotedText(quote).replace(/\s+/g, ' ').trim();
  if (!text) return `引用：${sectionLabelOf(quote)}`;
  return `引用 · ${text.slice(0, CHIP_CHARS)}${text.length > CHIP_CHARS ? '…' : ''}`;
}
