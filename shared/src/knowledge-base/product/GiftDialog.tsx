import { GeneralModal } from '@/design/controls/modal';

/** The rules of the gift for a first knowledge base. */
export const GiftDialog = ({ visible, onClose }: { visible: boolean; onClose: () => void }) => (
  <GeneralModal
    visible={visible}
    onClose={onClose}
    onConfirm={onClose}
    type="confirm"
    width={460}
    title="首次建立企业档案，送澜策会员"
    description="首次建立企业档案成功后自动赠送 5 天澜策会员 + 300 小鱼干（长期有效）；每位用户限一次；已是会员则会员到期日顺延 5 天、等级不变。"
    confirmText="知道了"
    cancelText="关闭"
  />
);
