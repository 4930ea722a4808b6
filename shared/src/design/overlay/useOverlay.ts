import { useLayoutEffect, useMemo, useRef } from 'react';
import { nextOrder, registerOverlay, type OpenOverlay, type OverlayKind } from './escape';

export interface OverlayOptions {
  open: boolean;
  /** "dialog" closes when Escape is released, "list" as soon as it is pressed. */
  kind: OverlayKind;
  /** Called when this overlay is the topmost one and Escape asks it to close. Absent: Escape does nothing. */
  onEscape?: (() => void) | undefined;
}

/** Takes part in the one order of open overlays for as long as `open` holds. */
export function useOverlay({ open, kind, onEscape }: OverlayOptions): void {
  // Counted while drawing: a dialog that appears together with a list inside it must stand below that list,
  // and effects would run for the list first.
  const order = useMemo(() => (open ? nextOrder() : 0), [open]);
  const entry = useRef<OpenOverlay | null>(null);
  useLayoutEffect(() => {
    if (!order) return;
    const overlay: OpenOverlay = { kind, order, onEscape: undefined };
    entry.current = overlay;
    return registerOverlay(overlay);
  }, [order, kind]);
  // In the same turn: the key may follow at once.
  useLayoutEffect(() => {
    if (entry.current) entry.current.onEscape = onEscape;
  });
}
