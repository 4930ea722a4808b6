import { useStore } from 'zustand';
import { isWechatLoginEnabled } from '@/core/auth';
import { ContentCard, ListRow, Loaded, RowList } from '@/design/screen';
import { useUserReading } from '@/navigation/use-user-reading';
import type { UserInfo } from '@/navigation/types';
import { AddressDialog } from './AddressDialog';
import { DeletionDialog } from './DeletionDialog';
import { maskEmail, maskPhone } from './masks';
import styles from './security.module.css';
import type { Security } from './use-security';
import { WechatUnbindDialog } from './WechatUnbindDialog';

/** The sign-in methods of the account and its deletion. */
export function SecurityTab({ address, wechat, deletion }: Security) {
  return (
    <>
      <ContentCard holdsRows>
        <Loaded reading={useUserReading()} name="账号信息">
          {(loadedUser) => <SignInMethods user={loadedUser} address={address} wechat={wechat} />}
        </Loaded>
      </ContentCard>
      <div className={styles.deletion}>
        <ContentCard holdsRows>
          <RowList label="注销">
            <ListRow name="账号注销" onOpen={deletion.getState().open} />
          </RowList>
        </ContentCard>
      </div>
      <AddressDialog store={address} />
      <WechatUnbindDialog store={wechat} />
      <DeletionDialog store={deletion} />
    </>
  );
}

function SignInMethods({ user, address, wechat }: Omit<Security, 'deletion'> & { user: UserInfo }) {
  const isBinding = useStore(wechat, (state) => state.isBinding);
  const { open } = address.getState();
  const hasWechatBound = Boolean(user.wechat_unionid);
  return (
    <RowList label="账号与安全">
      <ListRow
        name="手机号码"
        second={maskPhone(user.phone)}
        end={user.phone ? '换绑' : null}
        onOpen={() => open('phone')}
      />
      <ListRow
        name="邮箱地址"
        second={maskEmail(user.email)}
        end={user.email ? '解绑' : null}
        onOpen={() => open('email')}
      />
      {isWechatLoginEnabled() ? (
        <ListRow
          name="微信"
          second={hasWechatBound ? user.wechat_nickname || '已绑定' : '未绑定'}
          end={isBinding ? '绑定中...' : hasWechatBound ? '解绑' : null}
          onOpen={wechat.getState().toggle}
        />
      ) : null}
    </RowList>
  );
}
