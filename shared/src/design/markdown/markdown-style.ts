import { createContext, useContext } from 'react';
import type { CodeBlockMetrics, CodeBlockTokens } from './settings';

/** Settings shared by all elements of a text. */
export interface MarkdownStyle {
  isVerySmallScreen: boolean;
  mode: 'normal' | 'sharing';
  fontSize: number;
  tokens: CodeBlockTokens;
  metrics: CodeBlockMetrics;
}

export const MarkdownStyleContext = createContext<MarkdownStyle | null>(null);

/** Whether the text is still streaming. A separate context, because only diagrams render again when it ends. */
export const StreamingContext = createContext(false);

export function useMarkdownStyle(): MarkdownStyle {
  const style = useContext(MarkdownStyleContext);
  if (!style) throw new Error('Markdown elements must be rendered within StreamMarkdownWrapper');
  return style;
}

/** Disables `content-visibility` for the growing last piece, which would otherwise be laid out twice. */
export const GROWING_PIECE_STYLE = { contentVisibility: 'visible', containIntrinsicSize: 'none' } as const;
