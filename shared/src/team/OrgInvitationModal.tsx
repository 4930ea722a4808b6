import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone, useToast } from '@/design/theme';
import { getUser } from '@/navigation/api';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { respondOrganizationInvitation } from './api';
import { useOrgContext } from './store';
import type { OrgInvitationModalProps } from './types';

/** How the user stands to the organisation after a failure: it may still have been answered, here or elsewhere. */
async function statusNow(userId: string) {
  const { data, error } = await getUser(userId);
  return error === undefined ? data.org_status : 'pending';
}

/** Asks a user whether to join the organisation that invited them. It stays until it is answered. */
export function OrgInvitationModal({ visible, orgId, orgName, onCompleted }: OrgInvitationModalProps) {
  const fromBottom = useIsPhone();
  const refreshOrganization = useOrgContext((state) => state.refreshOrganization);
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const userId = useNavigationContext((state) => state.userInfo?.user_id ?? '');
  const shell = navigationContext.useStoreApi();
  const toast = useToast();
  const [isAnswering, setAnswering] = useState(false);
  async function answer(action: 'accept' | 'reject'): Promise<void> {
    if (isAnswering) return;
    setAnswering(true);
    const answered = await respondOrganizationInvitation(orgId, action);
    const wanted = action === 'accept' ? 'active' : 'rejected';
    const status = answered.error === undefined ? wanted : await statusNow(userId);
    const isMember = status === 'active';
    if (answered.error !== undefined && (status === 'pending' || isMember !== (action === 'accept')))
      toast.showErrorNotice(answered, { fallback: '操作失败，请稍后重试' });
    if (status !== 'pending') {
      // Known at once: as long as the user's record cannot be read, the question would come back.
      const { userInfo, setUserInfo } = shell.getState();
      if (userInfo && status) setUserInfo({ ...userInfo, org_status: status });
      const completing = onCompleted();
      if (isMember) readOrganization();
      // Until the user's record says so, the question still stands there: it must not be answered once more.
      await completing;
    }
    setAnswering(false);
  }
  function readOrganization(): void {
    void refreshOrganization(orgId);
    void refreshMembers(orgId);
    // The organisation pays from now on, and background checks are free.
    emitCrossPlatformEvent('credit_done');
  }
  return (
    <GeneralModal
      visible={visible}
      closable={false}
      fromBottom={fromBottom}
      title="团队邀请"
      description={`您被邀请进入团队${orgName.trim() || '未知团队'}，是否同意加入该团队？`}
      cancelText="拒绝"
      confirmText="接受"
      confirmDisabled={isAnswering}
      onConfirm={() => answer('accept')}
      onClose={() => void answer('reject')}
    />
  );
}
