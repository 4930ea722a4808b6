import { useState } from 'react';
import type { ApiResult } from '@/core/http';
import { isLostOrRefused, resolveOutcome } from '@/core/http/lost-response';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone, useToast } from '@/design/theme';
import { getUser } from '@/navigation/api';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import type { UserInfo } from '@/navigation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { respondOrganizationInvitation } from './api';
import { useOrgContext } from './store';
import type { OrgInvitationModalProps } from './types';

type Status = UserInfo['org_status'];

/** The membership status after the answer. After a failure it may have changed anyway, here or on another device. */
const readStatus = async (response: ApiResult<Status>, userId: string): Promise<Status> => {
  const outcome = await resolveOutcome<Status, UserInfo>(
    response,
    () => getUser(userId),
    ({ org_status: status = null }) => (status === 'pending' ? undefined : status),
    isLostOrRefused,
  );
  return outcome.error === undefined ? outcome.data : 'pending';
};

/** Asks an invited user whether to join the organisation. Cannot be closed without an answer. */
export function OrgInvitationModal({ visible, orgId, orgName, onCompleted }: OrgInvitationModalProps) {
  const fromBottom = useIsPhone();
  const refreshOrganization = useOrgContext((state) => state.refreshOrganization);
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const userId = useNavigationContext((state) => state.userInfo?.user_id ?? '');
  const navigationStore = navigationContext.useStoreApi();
  const toast = useToast();
  const [isAnswering, setAnswering] = useState(false);
  async function respond(action: 'accept' | 'reject'): Promise<void> {
    if (isAnswering) return;
    setAnswering(true);
    const response = await respondOrganizationInvitation(orgId, action);
    const requestedStatus = action === 'accept' ? 'active' : 'rejected';
    const status = await readStatus(
      response.error === undefined ? { ...response, data: requestedStatus } : response,
      userId,
    );
    const isAnswered = status !== 'pending';
    const isMember = status === 'active';
    const isApplied = isAnswered && isMember === (action === 'accept');
    if (response.error !== undefined && !isApplied)
      toast.showErrorNotice(response, { fallback: '操作失败，请稍后重试' });
    if (isAnswered) {
      // Also changes the local user record: if refreshing it fails, the dialog must not open again.
      const { userInfo, setUserInfo } = navigationStore.getState();
      if (userInfo && status) setUserInfo({ ...userInfo, org_status: status });
      const completed = onCompleted();
      if (isMember) refreshAll();
      // The dialog stays open until the user record is refreshed, and must not be answered again meanwhile.
      await completed;
    }
    setAnswering(false);
  }
  function refreshAll(): void {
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
      isBusy={isAnswering}
      onConfirm={() => respond('accept')}
      onClose={() => void respond('reject')}
    />
  );
}
