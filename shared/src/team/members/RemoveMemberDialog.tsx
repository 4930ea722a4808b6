import { ConfirmDialog } from '@/design/controls/modal';
import { useToast } from '@/design/theme';
import { getUniqueMemberName } from '../member-name';
import { useOrgContext } from '../store';
import type { OrganizationUser } from '../types';

interface RemoveMemberDialogProps {
  member: OrganizationUser;
  onClose: () => void;
  onRemoved: () => void;
}

export function RemoveMemberDialog({ member, onClose, onRemoved }: RemoveMemberDialogProps) {
  const removeOrganizationUser = useOrgContext((state) => state.removeOrganizationUser);
  const members = useOrgContext((state) => state.members);
  const toast = useToast();
  const remove = async () => {
    const response = await removeOrganizationUser(member.user_id);
    if (response.error !== undefined)
      return toast.showErrorNotice(response, { fallback: '移除失败，请稍后重试' });
    toast.success('成员已移除');
    onClose();
    onRemoved();
  };
  return (
    <ConfirmDialog
      title="移除成员"
      description={`确定将「${getUniqueMemberName(member, members)}」从团队中移除？移除后该成员将无法使用企业权益。`}
      confirmText="移除"
      isDanger
      onConfirm={remove}
      onClose={onClose}
    />
  );
}
