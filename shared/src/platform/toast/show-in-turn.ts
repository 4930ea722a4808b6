import { Toast, type ToastMessage } from './toast-store';

const READING_TIME_MS = 2500;

/**
 * For a message that must not be missed: waits until no other is visible, and shows it again if one replaces it before it could be
 * read.
 * @param readingTimeMs Infinity to show it after every other message, until it is closed or the returned function is called
 */
export function showInTurn(message: ToastMessage, readingTimeMs = READING_TIME_MS): () => void {
  let shownAt: number | null = null;
  const follow = ({ message: current, visible } = Toast.getState()) => {
    if (current === message) {
      if (!visible) stop();
    } else if (shownAt !== null && performance.now() - shownAt >= readingTimeMs) stop();
    else if (current) shownAt = null;
    else {
      shownAt = performance.now();
      Toast.show(message);
    }
  };
  const stop = Toast.subscribe(() => follow());
  follow();
  return stop;
}
