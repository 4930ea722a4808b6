import { useLayoutEffect, useMemo, useRef } from 'react';
import { nextOrder, registerOverlay, type OpenOverlay, type OverlayKind } from './overlay-stack';

export interface OverlayOptions {
  open: boolean;
  /** Determines how Escape is handled; see `overlay-stack.ts`. */
  kind: OverlayKind;
  /** Called on Escape while this overlay is the topmost one. If absent, Escape does nothing. */
  onEscape?: (() => void) | undefined;
}

/** Registers an overlay in the stack while `open`. */
export function useOverlay({ open, kind, onEscape }: OverlayOptions): void {
  // The order is taken during render: if a dialog appears together with a list inside, it must be below that list, but
  // effects run for the list first.
  const order = useMemo(() => (open ? nextOrder() : 0), [open]);
  const entry = useRef<OpenOverlay | null>(null);
  useLayoutEffect(() => {
    if (!order) return;
    const overlay: OpenOverlay = { kind, order, onEscape: undefined };
    entry.current = overlay;
    return registerOverlay(overlay);
  }, [order, kind]);
  // A layout effect, because Escape may be pressed immediately after the render.
  useLayoutEffect(() => {
    if (entry.current) entry.current.onEscape = onEscape;
  });
}
