import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone, useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { respondOrganizationInvitation } from './api';
import { useOrgContext } from './store';
import type { OrgInvitationModalProps } from './types';

/** Asks a user whether to join the organisation that invited them. It stays until it is answered. */
export function OrgInvitationDialog({ visible, orgId, orgName, onCompleted }: OrgInvitationModalProps) {
  const fromBottom = useIsPhone();
  const refreshOrganization = useOrgContext((state) => state.refreshOrganization);
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const toast = useToast();
  const [isAnswering, setAnswering] = useState(false);
  async function answer(action: 'accept' | 'reject'): Promise<void> {
    if (isAnswering) return;
    setAnswering(true);
    const { error } = await respondOrganizationInvitation(orgId, action);
    setAnswering(false);
    if (error !== undefined) {
      toast.error('操作失败，请稍后重试');
      return;
    }
    onCompleted();
    if (action === 'reject') return;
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
