/** The state of the visible toast and its timers. */
export type ToastType = 'success' | 'error' | 'warning' | 'info';

export interface ToastAction {
  label: string;
  onPress: () => void;
}
export interface ToastMessage {
  type: ToastType;
  text1: string;
  text2?: string;
  visibilityTime?: number;
  props?: { action?: ToastAction };
}
interface ToastState {
  message: ToastMessage | null;
  visible: boolean;
}

export const DEFAULT_DURATION = 3000;
export const ERROR_MIN_DURATION = 7000;
export const EXIT_ANIMATION_MS = 200;
const MIN_REMAINING_MS = 1000;
const PORTAL_ROOT_ID = '__desktop_toast_portal_root';

type Timer = ReturnType<typeof setTimeout>;
let state: ToastState = { message: null, visible: false };
let hideTimer: Timer | undefined;
let cleanUpTimer: Timer | undefined;
let startedAt = 0;
let remaining = 0;
const listeners = new Set<(state: ToastState) => void>();

function setState(next: ToastState): void {
  state = next;
  for (const listener of listeners) listener(state);
}

function stopTimers(): void {
  clearTimeout(hideTimer);
  clearTimeout(cleanUpTimer);
  hideTimer = undefined;
  cleanUpTimer = undefined;
}

function startHideTimer(duration: number): void {
  remaining = duration;
  startedAt = performance.now();
  hideTimer = setTimeout(() => Toast.hide(), duration);
}

/** The container of toasts. It must not be moved: a press on a toast would be lost. */
export function toastPortalRoot(): HTMLElement | null {
  if (typeof document === 'undefined' || !document.body) return null;
  let root = document.getElementById(PORTAL_ROOT_ID);
  if (!root) {
    root = document.createElement('div');
    root.id = PORTAL_ROOT_ID;
    document.body.append(root);
  }
  return root;
}

export const Toast = {
  show(message: ToastMessage): void {
    stopTimers();
    setState({ message, visible: true });
    const duration = message.visibilityTime || DEFAULT_DURATION;
    startHideTimer(message.type === 'error' ? Math.max(duration, ERROR_MIN_DURATION) : duration);
  },

  hide(): void {
    stopTimers();
    setState({ message: state.message, visible: false });
    cleanUpTimer = setTimeout(() => setState({ message: null, visible: false }), EXIT_ANIMATION_MS);
  },

  /** Called while the toast is hovered. */
  pause(): void {
    if (hideTimer === undefined) return;
    clearTimeout(hideTimer);
    hideTimer = undefined;
    remaining = Math.max(remaining - (performance.now() - startedAt), MIN_REMAINING_MS);
  },

  resume(): void {
    if (hideTimer === undefined && state.message && state.visible) startHideTimer(remaining);
  },

  getState: (): ToastState => state,
  subscribe(listener: (state: ToastState) => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
