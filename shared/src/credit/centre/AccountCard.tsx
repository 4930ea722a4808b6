import { ChevronRight } from 'lucide-react';
import { PointsCoin, UnlimitedCoin } from '@/design/icons-product';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useUserReading } from '@/navigation/use-user-reading';
import { UserAvatar } from '@/navigation/UserAvatar';
import { formatCount } from '@/platform/format-count';
import { isWebAndDesktop } from '@/platform/platform';
import { formatUtcToLocal } from '@/platform/time';
import { displayTierOf, MEMBER_TYPE_MAP, UNLIMITED_TIER } from '../display-tier';
import { isMember, NOT_A_MEMBER } from '../member-type';
import { getAppStore } from '../phone/app-store';
import { useCreditContext } from '../store';
import styles from './centre.module.css';

export type AccountDialog = 'ledger' | 'subscription' | 'timeline';

/** The user's membership, its expiry and the remaining points. */
export function AccountCard({ onOpen }: { onOpen: (dialog: AccountDialog) => void }) {
  const account = useCreditContext((state) => state.account);
  const points = useCreditContext((state) => state.credit);
  const hasContract = useCreditContext((state) => state.wechatSubscription !== null);
  // Subscriptions of the App Store are only known to the dialog.
  const hasSubscription = hasContract || getAppStore() !== null;
  const nickname = useNavigationContext(({ userInfo }) => userInfo?.nickname ?? '');
  const user = useUserReading();
  const tier = displayTierOf(account);
  const hasEnded = account?.member_expired === true;
  const isUnlimited = tier === UNLIMITED_TIER;
  return (
    <section className={styles.account} aria-label="我的会员">
      <UserAvatar className={styles.avatar} nickname={nickname} />
      <div className={styles.who}>
        <p>
          {user.state === 'failed' ? (
            <Link text="姓名加载失败，重试" onClick={() => void user.retry()} />
          ) : (
            <b className={styles.name}>{nickname}</b>
          )}
          <span className={styles.tier} data-tier={tier}>
            {isMember(account) ? MEMBER_TYPE_MAP[tier] : NOT_A_MEMBER}
          </span>
          {hasSubscription ? <Link text="订阅管理" onClick={() => onOpen('subscription')} /> : null}
        </p>
        <p>
          {account?.member_expire_at && !hasEnded ? (
            <time>{formatUtcToLocal(account.member_expire_at)}过期</time>
          ) : null}
          {isWebAndDesktop() && tier > 0 ? (
            <Link text="会员时间线" onClick={() => onOpen('timeline')} />
          ) : null}
        </p>
      </div>
      <div className={styles.balance}>
        <p>
          {isUnlimited ? <UnlimitedCoin size={22} /> : <PointsCoin size={22} />}
          <b data-unlimited={isUnlimited || undefined}>{isUnlimited ? '不限量' : formatCount(points)}</b>
        </p>
        <Link text="积分详情" onClick={() => onOpen('ledger')} />
      </div>
    </section>
  );
}

const Link = ({ text, onClick }: { text: string; onClick: () => void }) => (
  <button type="button" className={styles.link} onClick={onClick}>
    {text}
    <ChevronRight size={12} aria-hidden />
  </button>
);
