import { toUserMessage } from '../errors/to-user-message';
import { getUserInfo, type UserInfo } from '../http/user-info';
import { withFallbackError } from '../http/api-result';
import { isLostOrRefused, resolveOutcome } from '../http/lost-response';
import type { AuthData } from '../session/auth-data';
import { bindWechatWebByCode } from './binding-api';
import { buildWechatWebLoginUrl, getWechatLoginRedirectUrl } from './wechat-address';
import { resolveWechatOAuthErrorMessage } from './wechat-authorization';
import { requestWechatCode, type WechatCodeFailure } from './wechat-code';

interface WechatBindCallbacks {
  showToast: (text: string, kind: 'success' | 'error' | 'info') => void;
  onSuccess?: () => Promise<void> | void;
}

const BIND_FAILED = '绑定微信失败';
const REASONS: Partial<Record<WechatCodeFailure['reason'], string>> = {
  invalid_state: '微信授权状态无效，请重试',
  popup_blocked: '无法打开微信授权窗口，请检查浏览器弹窗设置',
};

/**
 * Binds WeChat to the signed-in account, from authorisation to the final message. Returns whether it
 * succeeded.
 */
export async function runWechatWebAccountBind(
  session: AuthData | null | undefined,
  { showToast, onSuccess }: WechatBindCallbacks,
): Promise<boolean> {
  if (typeof window === 'undefined' || !session?.accessToken) {
    showToast('用户未登录', 'error');
    return false;
  }
  try {
    const redirect = getWechatLoginRedirectUrl();
    const authorization = await requestWechatCode(buildWechatWebLoginUrl(redirect), redirect);
    if (authorization.code === null) {
      const { reason, description } = authorization;
      if (reason === 'cancelled') showToast('用户取消绑定', 'info');
      else {
        console.error('[wechat-account-bind] OAuth failed:', reason, description);
        showToast(REASONS[reason] ?? resolveWechatOAuthErrorMessage(reason, description), 'error');
      }
      return false;
    }
    const bound = await resolveOutcome<{ message: string }, UserInfo>(
      await bindWechatWebByCode({ code: authorization.code }, session),
      () => getUserInfo(session.userId, session.accessToken),
      (user) => (user['wechat_unionid'] ? { message: '绑定成功' } : undefined),
      isLostOrRefused,
    );
    if (bound.error !== undefined) {
      console.error('[wechat-account-bind] Bind API failed:', bound.error);
      // The status is left out: a WeChat account bound to another user would read as a "conflict" that a
      // refresh solves.
      const { error } = withFallbackError(bound, BIND_FAILED);
      showToast(toUserMessage({ error }, { fallback: BIND_FAILED }).message, 'error');
      return false;
    }
    showToast(bound.data.message, 'success');
    await onSuccess?.();
    return true;
  } catch (error) {
    console.error('[wechat-account-bind] Unexpected error:', error);
    showToast('微信绑定时发生错误，请重试', 'error');
    return false;
  }
}
