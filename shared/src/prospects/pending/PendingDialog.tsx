import { GeneralModal } from '@/design/controls/modal';

interface Props {
  title: string;
  visible: boolean;
  onClose: () => void;
}

/** Stands where a dialog is still being built, and says so. Gone with the last one. */
export const PendingDialog = ({ title, visible, onClose }: Props) => (
  <GeneralModal
    visible={visible}
    onClose={onClose}
    type="confirm"
    title={title}
    description="这个功能还在准备中，暂时不能使用。"
    singleButton
    confirmText="知道了"
    onConfirm={onClose}
  />
);
