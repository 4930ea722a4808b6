import { createStore, type StoreApi } from 'zustand';
import { isWechatLoginEnabled, runWechatWebAccountBind, unbindWechat } from '@/core/auth';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { changeUserInfo } from '@/navigation/change-user-info';
import { nativeServices } from '@/platform/native-services';
import { isWebAndDesktop } from '@/platform/platform';
import { isDone, type AccountAccess } from './account-access';

interface WechatState {
  isBinding: boolean;
  /** The question whether to unbind is on the screen. */
  asks: boolean;
  /** Binds WeChat, or asks whether to unbind it. */
  press(): Promise<void>;
  keep(): void;
  unbind(): Promise<void>;
}
export type WechatStore = StoreApi<WechatState>;

/** Binds WeChat to the signed-in account and takes it away again. */
export function createWechatStore(access: AccountAccess): WechatStore {
  const { auth, shell } = access;
  const refresh = async () => {
    await shell.getState().refreshUserInfo();
  };
  const isSignedIn = () => {
    const { isAuthenticated } = auth.getState();
    if (!isAuthenticated) showGlobalToast('用户未登录', 'error');
    return isAuthenticated;
  };
  return createStore<WechatState>((set, get) => ({
    isBinding: false,
    asks: false,
    async press() {
      const { bindWechat } = nativeServices();
      if (!(bindWechat || isWebAndDesktop()) || !isWechatLoginEnabled())
        return showGlobalToast('当前平台不支持微信绑定', 'error');
      if (!isSignedIn()) return;
      if (shell.getState().userInfo?.wechat_unionid) return set({ asks: true });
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
    keep: () => set({ asks: false }),
    async unbind() {
      if (!isSignedIn()) return;
      const answer = await unbindWechat();
      const isUnbound = await isDone(answer, access, (now) => !now.wechat_unionid);
      if (!isUnbound) return showGlobalErrorNotice(answer, { fallback: '解绑微信失败' });
      showGlobalToast(answer.error === undefined ? answer.data.message : '微信解绑成功', 'success');
      set({ asks: false });
      await changeUserInfo(shell, { wechat_unionid: null });
    },
  }));
}
