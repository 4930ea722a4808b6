import { useState } from 'react';
import { DialogField, GeneralModal } from '@/design/controls/modal';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useSidebar, useSidebarStore } from '../sidebar-store';

export function RenameChatDialog() {
  const renaming = useSidebar((state) => state.renaming);
  return renaming ? <Dialog key={renaming.id} {...renaming} /> : null;
}

function Dialog({ id, name: initialName }: { id: number; name: string }) {
  const sidebar = useSidebarStore();
  const rename = useNavigationContext((state) => state.renameConversation);
  const [name, setName] = useState(initialName);
  const [isSaving, setSaving] = useState(false);
  const isStillOpen = useIsMounted();
  const close = () => sidebar.setState({ renaming: null });

  const save = async () => {
    if (isSaving) return;
    if (!name.trim()) return close();
    setSaving(true);
    const isSaved = await rename(id, name);
    setSaving(false);
    // After a failure the dialog stays open with the typed name.
    if (isSaved && isStillOpen()) close();
  };
  return (
    <GeneralModal
      visible
      onClose={close}
      title="编辑对话名称"
      description="请输入新的对话名称"
      confirmText="保存"
      confirmDisabled={isSaving}
      onConfirm={save}
      formContent={
        <DialogField
          label="对话名称"
          placeholder="请输入新的对话名称"
          value={name}
          onChangeText={setName}
          onSubmit={save}
        />
      }
    />
  );
}
