import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { EmptyNotice } from '@/design/controls/loading';
import { UserAdd } from '@/design/icons';
import { ContentCard, Loaded, Page } from '@/design/screen';
import { getSeatStatsDisplay } from '../member-quota';
import { OrganizationOnly } from '../OrganizationOnly';
import type { OrganizationUser } from '../types';
import { EditMemberQuotaModal } from './EditMemberQuotaModal';
import { InviteMemberModal } from './InviteMemberModal';
import styles from './members.module.css';
import { RemoveMemberDialog } from './RemoveMemberDialog';
import { TeamMemberTable } from './TeamMemberTable';
import { useMembers } from './use-members';

/** The members of the user's organisation and their quotas. */
const TeamManagementPage = () => (
  <OrganizationOnly>{(orgId) => <Members key={orgId} orgId={orgId} />}</OrganizationOnly>
);
export default TeamManagementPage;

const UNKNOWN_SEATS = { assigned: '--', remaining: '--' };

type Open = { dialog: 'invite' } | { dialog: 'edit' | 'remove'; member: OrganizationUser };

function Members({ orgId }: { orgId: number }) {
  const { text, setText, isSearching, reading, seats, refresh } = useMembers(orgId);
  const [open, setOpen] = useState<Open | null>(null);
  const close = () => setOpen(null);
  const { assigned, remaining } = seats
    ? getSeatStatsDisplay(seats.seat_used, seats.seat_limit)
    : UNKNOWN_SEATS;
  return (
    <Page
      wide
      title="团队管理"
      actions={
        <>
          <dl className={styles.seats}>
            <dt>已分配账号</dt>
            <dd>{assigned}</dd>
            <dt>剩余账号</dt>
            <dd>{remaining}</dd>
          </dl>
          <Button tone="primary" Icon={UserAdd} onClick={() => setOpen({ dialog: 'invite' })}>
            邀请成员
          </Button>
        </>
      }
      toolbar={
        <div className={styles.search}>
          <GeneralSearchInput
            value={text}
            onChangeText={setText}
            placeholder="搜索成员姓名"
            loading={isSearching}
          />
        </div>
      }
    >
      <ContentCard holdsRows>
        <Loaded reading={reading} name="团队成员" empty={<EmptyNotice text="暂无团队成员" />}>
          {(members) => (
            <TeamMemberTable
              members={members}
              onEdit={(member) => setOpen({ dialog: 'edit', member })}
              onRemove={(member) => setOpen({ dialog: 'remove', member })}
            />
          )}
        </Loaded>
      </ContentCard>
      {open?.dialog === 'invite' ? <InviteMemberModal onClose={close} onInvited={refresh} /> : null}
      {open?.dialog === 'edit' ? (
        <EditMemberQuotaModal orgId={orgId} member={open.member} onClose={close} onSuccess={refresh} />
      ) : null}
      {open?.dialog === 'remove' ? (
        <RemoveMemberDialog member={open.member} onClose={close} onRemoved={refresh} />
      ) : null}
    </Page>
  );
}
