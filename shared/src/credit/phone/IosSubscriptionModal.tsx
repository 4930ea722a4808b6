import { useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { Loaded } from '@/design/screen';
import { formatUtcToLocal } from '@/platform/time';
import { getIosSubscription } from '../ios-subscription';
import { manageSubscriptions } from './manage-subscriptions';
import { AppStoreDialog } from './PurchaseDialog';
import styles from './purchase.module.css';

const STATUS_LABEL: Readonly<Record<string, string>> = {
  ACTIVE: '生效中',
  EXPIRED: '已过期',
  REVOKED: '已退款',
  GRACE_PERIOD: '宽限期',
};

/** Shows the App Store subscription and a link to manage it. */
export const IosSubscriptionModal = ({ onClose }: { onClose: () => void }) => (
  <AppStoreDialog title="iOS 订阅管理" onClose={onClose}>
    <Loaded reading={useReading(['credit', 'ios-subscription'], getIosSubscription)} name="订阅">
      {({ subscription }) =>
        subscription ? (
          <>
            <p>状态：{STATUS_LABEL[subscription.status] ?? subscription.status}</p>
            <p>下次续费：{subscription.renewal_date ? formatUtcToLocal(subscription.renewal_date) : '—'}</p>
          </>
        ) : (
          <p>当前没有生效中的 App Store 订阅。</p>
        )
      }
    </Loaded>
    <p className={styles.note}>取消或更改订阅请前往 iPhone 系统设置。</p>
    <Button tone="primary" onClick={manageSubscriptions}>
      打开订阅管理
    </Button>
  </AppStoreDialog>
);
