import { useStore } from 'zustand';
import { isWechatLoginEnabled } from '@/core/auth';
import { Loaded } from '@/design/screen';
import { useUserReading } from '@/navigation/use-user-reading';
import type { UserInfo } from '@/navigation/types';
import { AddressDialog } from '../security/AddressDialog';
import { DeletionDialog } from '../security/DeletionDialog';
import { maskEmail, maskPhone } from '../security/masks';
import { useSecurity, type Security } from '../security/use-security';
import { WechatUnbindDialog } from '../security/WechatUnbindDialog';
import { backToMenu, PhonePage, type PhonePageProps } from './PhonePage';
import { PhoneRow, PhoneRows } from './PhoneRows';

const UNBOUND = { value: '去绑定' };

/** The sign-in methods of the account and its deletion, with the dialogs of the settings as sheets. */
export default function MobileAccountSecurityPage({ navigation }: PhonePageProps) {
  const security = useSecurity({ allowsSingleAddress: true });
  return (
    <PhonePage title="账号与安全" goBack={backToMenu(navigation)}>
      <Loaded reading={useUserReading()} name="账号信息">
        {(loadedUser) => <SignInMethods user={loadedUser} {...security} />}
      </Loaded>
      <AddressDialog store={security.address} fromBottom />
      <WechatUnbindDialog store={security.wechat} fromBottom />
      <DeletionDialog store={security.deletion} fromBottom />
    </PhonePage>
  );
}

function SignInMethods({ user, address, wechat, deletion }: Security & { user: UserInfo }) {
  const isBinding = useStore(wechat, (state) => state.isBinding);
  const { open } = address.getState();
  return (
    <>
      <PhoneRows label="账号与安全">
        <PhoneRow
          name="手机号"
          {...(user.phone ? { value: maskPhone(user.phone), hint: '换绑' } : UNBOUND)}
          onOpen={() => open('phone')}
        />
        <PhoneRow
          name="邮箱"
          {...(user.email ? { value: maskEmail(user.email), hint: '解绑' } : UNBOUND)}
          onOpen={() => open('email')}
        />
        {isWechatLoginEnabled() ? (
          <PhoneRow
            name="微信"
            {...(user.wechat_unionid ? { value: user.wechat_nickname || '已绑定', hint: '解绑' } : UNBOUND)}
            disabled={isBinding}
            onOpen={wechat.getState().toggle}
          />
        ) : null}
      </PhoneRows>
      <PhoneRows label="注销">
        <PhoneRow name="注销账号" isDanger onOpen={deletion.getState().open} />
      </PhoneRows>
    </>
  );
}
