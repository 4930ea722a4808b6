import { Toast, type ToastMessage } from './toast-store';

const READING_TIME_MS = 2500;

/**
 * For a message that must not be missed: waits until no other is visible, and shows it again if one replaces it before it could be
 * read.
 */
export function showInTurn(message: ToastMessage): void {
  let shownAt: number | null = null;
  const follow = ({ message: current, visible } = Toast.getState()) => {
    if (current === message) {
      if (!visible) stop();
    } else if (shownAt !== null && performance.now() - shownAt >= READING_TIME_MS) stop();
    else if (current) shownAt = null;
    else {
      shownAt = performance.now();
      Toast.show(message);
    }
  };
  const stop = Toast.subscribe(() => follow());
  follow();
}
