import type { CodeResult } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { createCountdown } from '@/platform/time/countdown';
import { showFailure } from './account-access';

/** The state of a code request: being sent, or waiting until the next one. */
export interface CodeWait {
  isSending: boolean;
  seconds: number;
}
export const NO_WAIT: CodeWait = { isSending: false, seconds: 0 };

export const codeButtonText = ({ isSending, seconds }: CodeWait): string => {
  if (isSending) return '发送中...';
  return seconds > 0 ? `${seconds}s` : '获取验证码';
};

/** Requests codes and counts down to the next request. `reset` also ignores a pending request. */
export function createCodeRequest(show: (wait: CodeWait) => void) {
  const countdown = createCountdown((seconds) => show({ isSending: false, seconds }));
  const sending = latestRun();
  return {
    async send(request: Promise<CodeResult>, successText: string, errorText: string): Promise<void> {
      const isCurrent = sending.start();
      show({ isSending: true, seconds: 0 });
      const response = await request;
      if (!isCurrent()) return;
      show(NO_WAIT);
      if (response.waitSeconds) countdown.start(response.waitSeconds);
      if (response.notice) showGlobalToast(response.notice, 'info');
      else if (response.error === undefined) showGlobalToast(successText, 'success');
      else showFailure(response, errorText);
    },
    reset(): void {
      sending.cancel();
      countdown.stop();
      show(NO_WAIT);
    },
  };
}
