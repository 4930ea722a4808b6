import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useSidebar, useSidebarStore } from '../sidebar-store';

export function DeleteChatDialog() {
  const sidebar = useSidebarStore();
  const id = useSidebar((state) => state.deleting);
  const remove = useNavigationContext((state) => state.deleteConversation);
  /** The chat that is being deleted. */
  const [busyId, setBusyId] = useState<number | null>(null);
  const close = () => sidebar.setState({ deleting: null });
  const confirm = async () => {
    if (id === null) return;
    setBusyId(id);
    await remove(id);
    setBusyId((current) => (current === id ? null : current));
    // The dialog may have been opened for another chat meanwhile.
    if (sidebar.getState().deleting === id) close();
  };
  return (
    <GeneralModal
      visible={id !== null}
      onClose={close}
      title="永久删除对话"
      description="删除后，该对话将不可恢复。确认删除吗？"
      confirmButtonColor="var(--c-red-dark)"
      confirmDisabled={busyId === id}
      onConfirm={confirm}
    />
  );
}
