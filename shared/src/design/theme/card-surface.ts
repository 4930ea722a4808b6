import type { CSSProperties } from 'react';
import { boxShadow, ShadowInk } from '@/design/tokens';

/** The style of a card. A ring replaces the border and extends inwards if it is wider than 1 px. */
export function cardSurface({
  backgroundColor,
  borderColor,
  ring,
}: {
  backgroundColor: string;
  borderColor: string;
  ring?: { width: number; color: string } | undefined;
}): CSSProperties {
  const inner = ring ? `inset 0 0 0 ${Math.max(ring.width - 1, 0)}px ${ring.color}, ` : '';
  return {
    backgroundColor,
    borderWidth: 1,
    borderStyle: 'solid',
    borderColor: ring?.color ?? borderColor,
    boxShadow: inner + boxShadow('card', ShadowInk),
  };
}

/** Merged into a card's style, removes its shadow. */
export const clearCardShadow: CSSProperties = { boxShadow: 'none' };
