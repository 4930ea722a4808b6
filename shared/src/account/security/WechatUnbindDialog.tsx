import { useStore } from 'zustand';
import { ConfirmDialog } from '@/design/controls/modal';
import type { WechatStore } from './wechat-store';

export function WechatUnbindDialog({
  store,
  fromBottom = false,
}: {
  store: WechatStore;
  fromBottom?: boolean;
}) {
  const { isConfirming, cancel, unbind } = useStore(store);
  return (
    <ConfirmDialog
      visible={isConfirming}
      onClose={cancel}
      fromBottom={fromBottom}
      title="解绑微信"
      description="解绑后将无法使用微信登录当前账号，是否继续？"
      confirmText="确认解绑"
      busyText="解绑中..."
      onConfirm={unbind}
    />
  );
}
