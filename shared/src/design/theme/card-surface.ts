import type { CSSProperties } from 'react';
import { boxShadow, ShadowInk } from '@/design/tokens';

/** The surface of a card. A ring is drawn as its border, and inwards from there when it is wider than 1 px. */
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

/** Laid over a card's surface, takes its shadow away. */
export const clearCardShadow: CSSProperties = { boxShadow: 'none' };
