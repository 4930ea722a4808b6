import { isComposing } from '../controls/input/composition';

/**
 * The stack of open overlays; Escape closes only the topmost one.
 * - `list`: closes on keydown; the keyup event is suppressed.
 * - `dialog`: closes on keyup, so that a control inside can handle the key and prevent its default.
 * - `guide`: like a dialog, but does not count as an open overlay; it hides while another one is open.
 * - `panel`: like a guide, and always at the bottom of the stack.
 */
export type OverlayKind = 'dialog' | 'list' | 'guide' | 'panel';

export interface OpenOverlay {
  kind: OverlayKind;
  /** Overlays with a higher order are above; see `nextOrder`. */
  order: number;
  /** If undefined, Escape does nothing, also for the overlays below. */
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
  // Escape during a composition cancels the composition.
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
  const previous = pressed;
  pressed = null;
  if (!previous || previous.event.defaultPrevented || previous.overlay !== open.at(-1)) return;
  stop(event);
  previous.overlay.onEscape?.();
}

/** Whether a dialog or a list is open. */
export const hasOpenOverlay = (): boolean => open.some(({ kind }) => kind === 'dialog' || kind === 'list');

export const countOverlays = (): number => open.length;
export const closeTopmostOverlay = (): void => open.at(-1)?.onEscape?.();

const listeners = new Set<() => void>();
const notifyListeners = (): void => listeners.forEach((listener) => listener());
/** Calls the listener whenever an overlay opens or closes; returns the function to unsubscribe. */
export function subscribeToOverlays(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function registerOverlay(overlay: OpenOverlay): () => void {
  // Adding the same listener again has no effect. Uses capture to run before the handlers of controls.
  window.addEventListener('keydown', keyDown, true);
  window.addEventListener('keyup', keyUp, true);
  open.push(overlay);
  const isPanel = ({ kind }: OpenOverlay) => Number(kind === 'panel');
  open.sort((one, other) => isPanel(other) - isPanel(one) || one.order - other.order);
  notifyListeners();
  return () => {
    open.splice(open.indexOf(overlay), 1);
    notifyListeners();
  };
}
