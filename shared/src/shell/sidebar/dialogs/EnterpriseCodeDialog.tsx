import { useState } from 'react';
import { isResponseLost, resolveOutcome } from '@/core/http/lost-response';
import { DialogField, GeneralModal } from '@/design/controls/modal';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { getUser } from '@/navigation/api';
import { joinOrganizationByInvite } from '@/team/api';
import { useOrgContext } from '@/team/store';
import { changeUserInfo } from '@/navigation/change-user-info';
import type { UserInfo } from '@/navigation/types';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';

const ALREADY_A_MEMBER = 409;

/** Joins the organisation of a typed invitation code. */
export function EnterpriseCodeDialog({ onClose }: { onClose: () => void }) {
  const userId = useNavigationContext((state) => state.userInfo?.user_id ?? '');
  const navigationStore = navigationContext.useStoreApi();
  const refreshOrganization = useOrgContext((state) => state.refreshOrganization);
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const [code, setCode] = useState('');
  const [isJoining, setJoining] = useState(false);

  const join = async () => {
    if (isJoining) return;
    if (!code.trim()) return showGlobalToast('请输入邀请码', 'error');
    setJoining(true);
    // The service rejects users who have already joined, in another window or with a request whose response was
    // lost. Their user record then shows the organisation.
    const result = await resolveOutcome<{ organization_id: number; organization_name: string }, UserInfo>(
      await joinOrganizationByInvite(code),
      () => getUser(userId),
      ({ org_id: id, org_name: name, org_status: status }) =>
        id && status === 'active' ? { organization_id: id, organization_name: name ?? '' } : undefined,
      (response) => isResponseLost(response) || response.status === ALREADY_A_MEMBER,
    );
    if (result.error !== undefined) {
      setJoining(false);
      return showGlobalErrorNotice(result, { fallback: '加入企业版失败' });
    }
    const { organization_id: id, organization_name: name } = result.data;
    showGlobalToast(name ? `已加入「${name}」` : '已加入企业版', 'success');
    onClose();
    // Updates the user record locally: if reading it again fails, the user would not see that they have joined.
    const refreshed = changeUserInfo(
      navigationStore,
      id ? { org_id: id, org_name: name, org_status: 'active' } : {},
    );
    // Navigates before the data is loaded, so as not to interrupt what the user does next.
    navigation.navigate(ROUTES.TEAM);
    await refreshed;
    emitCrossPlatformEvent('credit_done');
    if (id) {
      await refreshOrganization(id);
      await refreshMembers(id);
    }
  };
  return (
    <GeneralModal
      visible
      onClose={onClose}
      isBusy={isJoining}
      title="开通企业版"
      description="请输入企业版邀请码"
      confirmText={isJoining ? '开通中…' : '开通'}
      confirmDisabled={!code.trim()}
      onConfirm={join}
      formContent={
        <DialogField
          label="邀请码"
          placeholder="请输入邀请码"
          value={code}
          onChangeText={setCode}
          onSubmit={join}
        />
      }
    />
  );
}
