import { showInTurn, Toast, type ToastMessage } from '@/platform/toast';
import { FILE_TIMEOUT_MS } from '../timeouts';

/** Most results are found sooner. */
const SHOWN_AFTER_MS = 1000;

/** Tells the user what a press waits for while `work` looks for the result of a change. */
export async function withWaitingNotice<Result>(work: () => Promise<Result>): Promise<Result> {
  const notice: ToastMessage = {
    type: 'info',
    text1: '正在确认刚才的操作是否已完成，请稍候',
    // Longer than any wait.
    visibilityTime: FILE_TIMEOUT_MS,
  };
  let endNotice = () => clearTimeout(timer);
  const timer = setTimeout(() => (endNotice = showInTurn(notice, Infinity)), SHOWN_AFTER_MS);
  try {
    return await work();
  } finally {
    endNotice();
    if (Toast.getState().message === notice) Toast.hide();
  }
}
