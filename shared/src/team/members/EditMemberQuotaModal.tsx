import { Trash2, UserRoundCog, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { optionalData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { DialogCancel, DialogClose, GeneralModal } from '@/design/controls/modal';
import { Fact, Facts, Section } from '@/design/screen';
import { useToast } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import { useIsMounted } from '@/platform/use-is-mounted';
import { getOrganizationUser } from '../api';
import { getMemberDisplayName } from '../member-name';
import { isAdminRole } from '../member-role';
import { getAccountStatusEditLabel } from '../member-status';
import { formatJoinDate } from '../member-table';
import { MemberLine } from '../MemberAvatar';
import { useOrgContext } from '../store';
import type { OrganizationUser } from '../types';
import styles from './members.module.css';
import { QuotaUse } from './QuotaUse';
import { readQuota } from './read-quota';
import { RemoveMemberDialog } from './RemoveMemberDialog';
import { TransferAdminDialog } from './TransferAdminDialog';

interface EditMemberQuotaModalProps {
  orgId: number;
  /** The member from the list; refreshed while the dialog is open. */
  member: OrganizationUser;
  onClose: () => void;
  /** Called after any change to the member. */
  onSuccess: () => void;
}

/** Edits a member: monthly quota, removal, and transfer of administration. */
export function EditMemberQuotaModal({
  orgId,
  member: initialMember,
  onClose,
  onSuccess,
}: EditMemberQuotaModalProps) {
  const { user_id } = initialMember;
  const reading = useReading(['team', 'member', orgId, user_id], () => getOrganizationUser(orgId, user_id), {
    discardOnClose: true,
  });
  const { retry } = reading;
  const member = optionalData(reading) ?? initialMember;
  // Refreshes on return, so that saving does not overwrite another administrator's change.
  useOnReturn(retry, EVERY_RETURN);
  const toast = useToast();
  const isStillOpen = useIsMounted();
  const updateQuota = useOrgContext((state) => state.updateOrganizationUserQuota);
  const [typed, setTyped] = useState<string | null>(null);
  const [error, setError] = useState('');
  const [isSaving, setSaving] = useState(false);
  const [confirming, setConfirming] = useState<'remove' | 'transfer' | null>(null);
  const storedText = String(member.quota?.quota_points ?? '');
  // Keeps the user's input after a refresh.
  const text = typed ?? storedText;

  const save = async () => {
    if (isSaving) return;
    const points = readQuota(text);
    if (points === undefined) return setError('请输入大于 0 的配额点数');
    const wasEnabled = member.quota?.quota_enabled ?? false;
    // Another administrator may have changed the quota since it was read.
    if (typed === null && wasEnabled === (points !== null)) return onClose();
    setSaving(true);
    const response = await updateQuota(user_id, points);
    setSaving(false);
    if (response.error !== undefined)
      return toast.showErrorNotice(response, { fallback: '更新配额失败，请稍后重试' });
    toast.success('配额已更新');
    onSuccess();
    if (isStillOpen()) onClose();
  };
  const finish = () => {
    onSuccess();
    onClose();
  };
  const name = getMemberDisplayName(member);
  return (
    <>
      <GeneralModal
        visible
        accessibilityLabel={`编辑成员${name}`}
        width={480}
        showButton={false}
        onClose={onClose}
        formContent={
          <form
            className={styles.member}
            noValidate
            onSubmit={(event) => {
              event.preventDefault();
              void save();
            }}
          >
            <header>
              <MemberLine name={name} second={member.email || member.phone || '--'} />
              <DialogClose label="关闭" onClick={onClose} />
            </header>
            <div className={styles.about}>
              <Section title="基本信息">
                <Facts>
                  <Fact label="加入时间">{formatJoinDate(member.created_at)}</Fact>
                  <Fact label="账号状态">
                    <span data-active={member.status === 'active' || undefined}>
                      {getAccountStatusEditLabel(member.status)}
                    </span>
                  </Fact>
                </Facts>
              </Section>
              <div className={styles.used}>
                <QuotaUse quota={member.quota} title="本月积分使用" />
              </div>
              <GeneralFormField
                label="月度积分配额"
                helperText="每月1日重置"
                hintBeside
                hasError={Boolean(error)}
                errorText={error}
              >
                <span className={styles.amount}>
                  <GeneralTextInput
                    value={text}
                    onChangeText={(value) => {
                      setTyped(value === storedText ? null : value);
                      setError('');
                    }}
                    placeholder="请输入配额"
                    keyboardType="number-pad"
                  />
                  积分/月
                </span>
              </GeneralFormField>
              <Rights member={member} onAsk={setConfirming} />
            </div>
            <footer>
              <DialogCancel />
              <Button type="submit" tone="primary" disabled={isSaving}>
                保存修改
              </Button>
            </footer>
          </form>
        }
      />
      {confirming === 'remove' ? (
        <RemoveMemberDialog member={member} onClose={() => setConfirming(null)} onRemoved={finish} />
      ) : null}
      {confirming === 'transfer' ? (
        <TransferAdminDialog member={member} onClose={() => setConfirming(null)} onTransferred={finish} />
      ) : null}
    </>
  );
}

interface RightsProps {
  member: OrganizationUser;
  onAsk: (action: 'remove' | 'transfer') => void;
}

/** For administrators; not for themselves or the super administrator. */
function Rights({ member, onAsk }: RightsProps) {
  const userId = useAuthContext((state) => state.authData?.userId);
  const role = useNavigationContext((state) => state.userInfo?.org_role);
  if (!isAdminRole(role) || member.user_id === userId || member.user_role === 'super_admin') return null;
  const actionButton = (action: 'remove' | 'transfer', Icon: LucideIcon, title: string, text: string) => (
    <button type="button" className={styles.action} data-action={action} onClick={() => onAsk(action)}>
      <span>
        <b>{title}</b>
        {text}
      </span>
      <Icon size={16} aria-hidden />
    </button>
  );
  return (
    <Section title="权限">
      {role === 'super_admin' && member.status === 'active'
        ? actionButton(
            'transfer',
            UserRoundCog,
            '移交管理员权限',
            '移交后你的账号将会降级为普通成员，已设置的配额将会保留',
          )
        : null}
      {actionButton('remove', Trash2, '移除成员', '从企业中永久移除，无法撤销')}
    </Section>
  );
}
