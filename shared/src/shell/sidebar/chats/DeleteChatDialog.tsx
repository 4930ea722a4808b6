import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useSidebar, useSidebarStore } from '../sidebar-store';

export function DeleteChatDialog() {
  const sidebar = useSidebarStore();
  const id = useSidebar((state) => state.deleting);
  const remove = useNavigationContext((state) => state.deleteConversation);
  const [isBusy, setBusy] = useState(false);
  const close = () => sidebar.setState({ deleting: null });
  const confirm = async () => {
    if (id === null) return;
    setBusy(true);
    await remove(id);
    setBusy(false);
    close();
  };
  return (
    <GeneralModal
      visible={id !== null}
      onClose={close}
      title="永久删除对话"
      description="删除后，该对话将不可恢复。确认删除吗？"
      confirmButtonColor="var(--c-red-dark)"
      isBusy={isBusy}
      onConfirm={confirm}
    />
  );
}
