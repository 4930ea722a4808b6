import { useStore } from 'zustand';
import { GeneralModal } from '@/design/controls/modal';
import type { WechatStore } from './wechat-store';

export function WechatUnbindDialog({
  store,
  fromBottom = false,
}: {
  store: WechatStore;
  fromBottom?: boolean;
}) {
  const { asks, isUnbinding, keep, unbind } = useStore(store);
  return (
    <GeneralModal
      visible={asks}
      onClose={() => {
        if (!isUnbinding) keep();
      }}
      closable={!isUnbinding}
      fromBottom={fromBottom}
      type="confirm"
      title="解绑微信"
      description="解绑后将无法使用微信登录当前账号，是否继续？"
      confirmText={isUnbinding ? '解绑中...' : '确认解绑'}
      confirmDisabled={isUnbinding}
      onConfirm={unbind}
    />
  );
}
