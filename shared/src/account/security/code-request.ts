import type { ApiResult } from '@/core/http';
import { showGlobalToast } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { createCountdown, RESEND_SECONDS } from '@/platform/time/countdown';
import { tellRefusal } from './account-access';

/** Where the user stands with a one-time code: it is being sent, or the next one has to wait. */
export interface CodeWait {
  isSending: boolean;
  seconds: number;
}
export const NO_WAIT: CodeWait = { isSending: false, seconds: 0 };

export const codeButtonText = ({ isSending, seconds }: CodeWait): string => {
  if (isSending) return '发送中...';
  return seconds > 0 ? `${seconds}s` : '获取验证码';
};

/** Asks for codes and counts down to the next one. `reset` also forgets a request that is still on its way. */
export function createCodeRequest(show: (wait: CodeWait) => void) {
  const countdown = createCountdown((seconds) => show({ isSending: false, seconds }));
  const nextRun = latestRun();
  return {
    async send(request: Promise<ApiResult>, sent: string, failed: string): Promise<void> {
      const isCurrent = nextRun();
      show({ isSending: true, seconds: 0 });
      const answer = await request;
      if (!isCurrent()) return;
      show(NO_WAIT);
      if (answer.error !== undefined) return tellRefusal(answer, failed);
      showGlobalToast(sent, 'success');
      countdown.start(RESEND_SECONDS);
    },
    reset(): void {
      nextRun();
      countdown.stop();
      show(NO_WAIT);
    },
  };
}
