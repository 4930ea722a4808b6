import { GeneralModal } from '@/design/controls/modal';
import { deleteWithPartner, type ActionScope } from './message-actions';

export function DeleteDialog({ getScope, onClose }: { getScope: () => ActionScope; onClose: () => void }) {
  // Stopped and failed answers too are deleted with their question.
  const isAnswer = getScope().message.type !== 'USER';
  const remove = () => {
    onClose();
    void deleteWithPartner(getScope());
  };
  return (
    <GeneralModal
      visible
      title="删除消息"
      description={
        isAnswer
          ? '本操作将会删除本条消息和该消息的提问，消息将不可恢复。确认删除吗？'
          : '本操作将会删除本条与AI的回答，消息将不可恢复。确认删除吗？'
      }
      maxWidth={450}
      cancelText="取消"
      confirmText="删除"
      confirmButtonColor="var(--c-bg-1)"
      confirmTextColor="var(--c-red-dark)"
      confirmBorderColor="var(--c-red-dark)"
      onConfirm={remove}
      onClose={onClose}
    />
  );
}
