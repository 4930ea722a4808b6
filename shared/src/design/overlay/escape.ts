import { isComposing } from '../controls/input/composition';

/**
 * Who gets Escape. Everything that floats above the page registers here while it is open; only the one opened
 * last is asked. Lists close when the key goes down and nobody else sees its release; dialogs close on the
 * release, so a control inside a dialog can keep the key for itself by preventing its default. A guide does as
 * dialogs do, but counts for nothing with the others: it gives way to them. So does a panel that lies over a part of
 * the page, and it is asked last.
 */
export type OverlayKind = 'dialog' | 'list' | 'guide' | 'panel';

export interface OpenOverlay {
  kind: OverlayKind;
  /** Overlays opened later stand above; see `nextOrder`. */
  order: number;
  /** Absent: the key does nothing, and what lies beneath does not get it either. */
  onEscape: (() => void) | undefined;
}

let lastOrder = 0;
export const nextOrder = (): number => ++lastOrder;

const open: OpenOverlay[] = [];
let swallowEscapeKeyUp = false;
let pressed: { overlay: OpenOverlay; event: KeyboardEvent } | null = null;

const stop = (event: Event): void => {
  event.preventDefault();
  event.stopImmediatePropagation();
};

function keyDown(event: KeyboardEvent): void {
  if (event.key !== 'Escape') return;
  if (event.repeat) {
    if (swallowEscapeKeyUp) stop(event);
    return;
  }
  swallowEscapeKeyUp = false;
  pressed = null;
  const overlay = open.at(-1);
  // Escape that drops a half-written word belongs to the input method.
  if (!overlay || isComposing(event)) return;
  if (overlay.kind !== 'list') {
    pressed = { overlay, event };
    return;
  }
  stop(event);
  swallowEscapeKeyUp = true;
  overlay.onEscape?.();
}

function keyUp(event: KeyboardEvent): void {
  if (event.key !== 'Escape') return;
  if (swallowEscapeKeyUp) {
    swallowEscapeKeyUp = false;
    stop(event);
    return;
  }
  const asked = pressed;
  pressed = null;
  if (!asked || asked.event.defaultPrevented || asked.overlay !== open.at(-1)) return;
  stop(event);
  asked.overlay.onEscape?.();
}

/** Whether a dialog or a list floats above the page. */
export const hasOpenOverlay = (): boolean => open.some(({ kind }) => kind === 'dialog' || kind === 'list');

export const countOverlays = (): number => open.length;
export const askTopmostToClose = (): void => open.at(-1)?.onEscape?.();

const listeners = new Set<() => void>();
const tellListeners = (): void => listeners.forEach((listener) => listener());
/** Called whenever something opens or closes above the page. */
export function subscribeToOverlays(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

let guards = 0;
/** Nothing opens by itself until the function that this gives is called. */
export function guardStage(): () => void {
  guards++;
  return () => {
    guards--;
    tellListeners();
  };
}
export const isStageClear = (): boolean => guards === 0 && !hasOpenOverlay();

export function registerOverlay(overlay: OpenOverlay): () => void {
  // The same listener twice counts once, so this needs no flag. Capture: before any control sees the key.
  window.addEventListener('keydown', keyDown, true);
  window.addEventListener('keyup', keyUp, true);
  open.push(overlay);
  const isPanel = ({ kind }: OpenOverlay) => Number(kind === 'panel');
  open.sort((one, other) => isPanel(other) - isPanel(one) || one.order - other.order);
  tellListeners();
  return () => {
    open.splice(open.indexOf(overlay), 1);
    tellListeners();
  };
}
