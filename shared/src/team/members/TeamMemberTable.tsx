import { Button } from '@/design/controls/button';
import { DataTable, type TableColumn } from '@/design/screen';
import { useAuthContext } from '@/core/auth';
import { getMemberDisplayName } from '../member-name';
import { getRoleLabel, isAdminRole } from '../member-role';
import { getStatusLabel, getStatusStyle } from '../member-status';
import { formatJoinDate, getTeamTableColumnProps, type TeamTableColumn } from '../member-table';
import { MemberLine } from '../MemberAvatar';
import type { OrganizationUser } from '../types';
import styles from './members.module.css';
import { QuotaUse } from './QuotaUse';

interface TeamMemberTableProps {
  members: readonly OrganizationUser[];
  onEdit: (member: OrganizationUser) => void;
  onRemove: (member: OrganizationUser) => void;
}

const column = (
  name: TeamTableColumn,
  title: string,
  cell: TableColumn<OrganizationUser>['cell'],
): TableColumn<OrganizationUser> => {
  const { width, minWidth } = getTeamTableColumnProps(name);
  return { title, cell, width: minWidth, grows: Number.parseFloat(width) };
};

const Status = ({ status }: { status: string }) => {
  const { textColor, backgroundColor, dotColor } = getStatusStyle(status);
  return (
    <span className={styles.badge} style={{ color: textColor, backgroundColor }}>
      <i style={{ backgroundColor: dotColor }} />
      {getStatusLabel(status)}
    </span>
  );
};

export function TeamMemberTable({ members, onEdit, onRemove }: TeamMemberTableProps) {
  const userId = useAuthContext((state) => state.authData?.userId);
  const columns = [
    column('member', '成员', (member) => (
      <MemberLine name={getMemberDisplayName(member)} second={member.email || member.phone || '--'} />
    )),
    column('role', '角色', ({ user_role }) => (
      <span className={styles.badge} data-role={isAdminRole(user_role) ? 'admin' : 'member'}>
        {getRoleLabel(user_role)}
      </span>
    )),
    column('status', '状态', ({ status }) => <Status status={status} />),
    column('quota', '配额使用', ({ quota }) => <QuotaUse quota={quota} />),
    column('join', '加入时间', ({ created_at }) => formatJoinDate(created_at)),
    column('action', '操作', (member) => {
      if (member.status === 'inactive') return null;
      const name = getMemberDisplayName(member);
      const canLeave = member.user_role !== 'super_admin' && member.user_id !== userId;
      return (
        <span className={styles.actions}>
          <Button tone="quiet" size="small" aria-label={`编辑${name}`} onClick={() => onEdit(member)}>
            编辑
          </Button>
          {canLeave ? (
            <Button tone="quiet" size="small" aria-label={`移除${name}`} onClick={() => onRemove(member)}>
              移除
            </Button>
          ) : null}
        </span>
      );
    }),
  ];
  return (
    <div className={styles.table}>
      <DataTable label="团队成员" columns={columns} rows={members} keyOf={({ user_id }) => user_id} />
    </div>
  );
}
