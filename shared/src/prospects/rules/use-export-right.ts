import { useCreditContext, useCreditStore } from '@/credit/store';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { hasExportRight } from './rights';

/**
 * Whether lists offer exports. If the membership could not be read, they still do, and `check` reads it again: a missing
 * button would look like a missing right.
 */
export function useExportRight() {
  const credit = useCreditStore();
  const isOffered = useCreditContext(({ account, creditLoaded, creditFailed }) =>
    creditLoaded ? hasExportRight(account) : creditFailed,
  );
  /** Returns false after telling the user why he cannot export. */
  async function check(onRetry: () => unknown): Promise<boolean> {
    const { creditLoaded, refreshCredit } = credit.getState();
    if (!creditLoaded && !(await refreshCredit())) {
      showGlobalErrorNotice(null, { fallback: '会员信息加载失败，暂时无法导出', onRetry });
      return false;
    }
    if (hasExportRight(credit.getState().account)) return true;
    showGlobalToast('当前会员权益不包含导出', 'warning');
    return false;
  }
  return { isOffered, check };
}
