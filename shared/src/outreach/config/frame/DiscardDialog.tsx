import { ConfirmDialog } from '@/design/controls/modal';

interface DiscardDialogProps {
  visible: boolean;
  onKeep: () => void;
  onDiscard: () => void;
}
export const DiscardDialog = ({ visible, onKeep, onDiscard }: DiscardDialogProps) => (
  <ConfirmDialog
    visible={visible}
    title="有未保存的修改"
    description="当前触达配置尚未保存，确定放弃修改并关闭配置栏吗？"
    confirmText="放弃修改"
    cancelText="继续编辑"
    onClose={onKeep}
    onConfirm={onDiscard}
  />
);
