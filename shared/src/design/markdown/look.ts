import { createContext, useContext } from 'react';
import type { CodeBlockMetrics, CodeBlockTokens } from './settings';

/** What the elements of one text need to know of it. */
export interface Look {
  isVerySmallScreen: boolean;
  mode: 'normal' | 'sharing';
  fontSize: number;
  tokens: CodeBlockTokens;
  metrics: CodeBlockMetrics;
}

export const LookContext = createContext<Look | null>(null);

/** More text is coming. Only diagrams, which wait for its end, are drawn again when it is there. */
export const ArrivingContext = createContext(false);

export function useLook(): Look {
  const look = useContext(LookContext);
  if (!look) throw new Error('Markdown elements must be drawn within StreamMarkdownWrapper');
  return look;
}

/** The style of the last piece of a text. To remember the height of what grows, the browser would lay it out twice. */
export const STILL_GROWS = { contentVisibility: 'visible', containIntrinsicSize: 'none' } as const;
