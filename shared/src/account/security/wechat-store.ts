import { createStore, type StoreApi } from 'zustand';
import { isWechatLoginEnabled, runWechatWebAccountBind, unbindWechat } from '@/core/auth';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { changeUserInfo } from '@/navigation/change-user-info';
import { nativeServices } from '@/platform/native-services';
import { isWebAndDesktop } from '@/platform/platform';
import { isApplied, type AccountAccess } from './account-access';

interface WechatState {
  isBinding: boolean;
  /** Whether the confirmation for unbinding is visible. */
  isConfirming: boolean;
  /** Binds WeChat, or opens the confirmation for unbinding it. */
  toggle(): Promise<void>;
  cancel(): void;
  unbind(): Promise<void>;
}
export type WechatStore = StoreApi<WechatState>;

/** Binds WeChat to the signed-in account and unbinds it. */
export function createWechatStore(access: AccountAccess): WechatStore {
  const { auth, navigationStore } = access;
  const refresh = async () => {
    await navigationStore.getState().refreshUserInfo();
  };
  const isSignedIn = () => {
    const { isAuthenticated } = auth.getState();
    if (!isAuthenticated) showGlobalToast('用户未登录', 'error');
    return isAuthenticated;
  };
  return createStore<WechatState>((set, get) => ({
    isBinding: false,
    isConfirming: false,
    async toggle() {
      const { bindWechat } = nativeServices();
      if (!(bindWechat || isWebAndDesktop()) || !isWechatLoginEnabled())
        return showGlobalToast('当前平台不支持微信绑定', 'error');
      if (!isSignedIn()) return;
      if (navigationStore.getState().userInfo?.wechat_unionid) return set({ isConfirming: true });
      if (get().isBinding) return;
      set({ isBinding: true });
      if (bindWechat)
        await bindWechat().then(refresh, () => showGlobalToast('微信绑定失败，请稍后重试', 'error'));
      else
        await runWechatWebAccountBind(auth.getState().authData, {
          showToast: showGlobalToast,
          onSuccess: refresh,
        });
      set({ isBinding: false });
    },
    cancel: () => set({ isConfirming: false }),
    async unbind() {
      if (!isSignedIn()) return;
      const response = await unbindWechat();
      const isUnbound = await isApplied(response, access, (updatedUser) => !updatedUser.wechat_unionid);
      if (!isUnbound) return showGlobalErrorNotice(response, { fallback: '解绑微信失败' });
      showGlobalToast(response.error === undefined ? response.data.message : '微信解绑成功', 'success');
      set({ isConfirming: false });
      await changeUserInfo(navigationStore, { wechat_unionid: null });
    },
  }));
}
