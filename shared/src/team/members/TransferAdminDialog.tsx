import { ConfirmDialog } from '@/design/controls/modal';
import { useToast } from '@/design/theme';
import { changeUserInfo } from '@/navigation/change-user-info';
import { navigationContext } from '@/navigation/navigation-context';
import { getUniqueMemberName } from '../member-name';
import { useOrgContext } from '../store';
import type { OrganizationUser } from '../types';

interface TransferAdminDialogProps {
  member: OrganizationUser;
  onClose: () => void;
  onTransferred: () => void;
}

/** Transfers the role of super administrator; the user becomes an ordinary member. */
export function TransferAdminDialog({ member, onClose, onTransferred }: TransferAdminDialogProps) {
  const transferSuperAdmin = useOrgContext((state) => state.transferSuperAdmin);
  const members = useOrgContext((state) => state.members);
  const navigationStore = navigationContext.useStoreApi();
  const toast = useToast();
  const transfer = async () => {
    const response = await transferSuperAdmin(member.user_id);
    if (response.error !== undefined)
      return toast.showErrorNotice(response, { fallback: '移交失败，请稍后重试' });
    toast.success('管理员权限已移交');
    // The user's permissions depend on their own record.
    await changeUserInfo(navigationStore, { org_role: 'member' });
    onClose();
    onTransferred();
  };
  return (
    <ConfirmDialog
      title="移交管理员权限"
      description={`确定将超级管理员权限移交给「${getUniqueMemberName(member, members)}」？移交后你的账号将降级为普通成员，已设置的配额将会保留。`}
      confirmText="确认移交"
      onConfirm={transfer}
      onClose={onClose}
    />
  );
}
