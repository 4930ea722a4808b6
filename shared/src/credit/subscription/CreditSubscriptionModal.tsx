import { useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { ConfirmDialog, GeneralModal } from '@/design/controls/modal';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { formatUtcToLocal } from '@/platform/time';
import { getPurchasableVipInfo, type MemberPackage } from '../plans/api';
import { formatPrice } from '../prices';
import { useCreditContext } from '../store';
import type { WechatSubscription } from '../types';
import { cancelWechatSubscription, WECHAT_SUBSCRIPTION_STATUS_LABEL } from '../wechat-subscription';
import styles from './subscription.module.css';

/** Titles for packages that have none, by `member_type`. Only used here; the tiers' names are in `display-tier.ts`. */
const PACKAGE_TYPES = ['免费版', '基础版', '体验版', '无限畅享版'];

const titleOf = (packageInfo: MemberPackage | undefined): string => {
  if (packageInfo?.title) return packageInfo.title;
  return packageInfo?.member_type
    ? `${PACKAGE_TYPES[packageInfo.member_type] ?? '会员'}-连续包月`
    : '连续包月';
};

interface CreditSubscriptionModalProps {
  isCompact: boolean;
  onClose: () => void;
}

/** The membership that WeChat renews monthly, and its cancellation. */
export function CreditSubscriptionModal({ isCompact, onClose }: CreditSubscriptionModalProps) {
  const subscription = useCreditContext((state) => state.wechatSubscription);
  const [isAsking, setAsking] = useState(false);
  return (
    <>
      <GeneralModal
        visible
        onClose={onClose}
        title="订阅管理"
        showButton={false}
        fromBottom={isCompact}
        width={480}
        contentPadding={20}
        formContent={
          subscription ? (
            <SubscriptionCard subscription={subscription} onCancel={() => setAsking(true)} />
          ) : (
            <p className={styles.none}>当前没有需要取消的自动续费订阅。</p>
          )
        }
      />
      {isAsking ? <Confirmation onClose={() => setAsking(false)} onEnded={onClose} /> : null}
    </>
  );
}

function SubscriptionCard({
  subscription,
  onCancel,
}: {
  subscription: WechatSubscription;
  onCancel: () => void;
}) {
  const packages = useReading(['credit', 'member-packages'], getPurchasableVipInfo);
  const { status, member_package_id, next_deduct_at, signed_at, created_at, contract_code } = subscription;
  const isSigned = status === 'SIGNED';
  const packageInfo = loadedData(packages)?.items.find(({ id }) => id === member_package_id);
  const missingPriceText = loadedData(packages) ? '-' : packages.failure ? '暂时读不到' : '加载中...';
  const facts = {
    下次续费: next_deduct_at ? formatUtcToLocal(next_deduct_at, 'yyyy/mm/dd') : '-',
    续费金额: packageInfo ? `${formatPrice(packageInfo.member_price)}元` : missingPriceText,
    订阅时间: formatUtcToLocal(signed_at || created_at, 'yyyy/mm/dd hh:MM:ss'),
    订单号: contract_code,
  };
  return (
    <section className={styles.card}>
      <header>
        <h3>{titleOf(packageInfo)}</h3>
        <span data-signed={isSigned || undefined}>{WECHAT_SUBSCRIPTION_STATUS_LABEL[status]}</span>
        {isSigned ? (
          <Button size="small" onClick={onCancel}>
            取消订阅
          </Button>
        ) : null}
      </header>
      <dl>
        {Object.entries(facts).map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </section>
  );
}

function Confirmation({ onClose, onEnded }: { onClose: () => void; onEnded: () => void }) {
  const refreshCredit = useCreditContext((state) => state.refreshCredit);
  const cancel = async () => {
    const response = await cancelWechatSubscription();
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '取消自动续费失败' });
    await refreshCredit();
    showGlobalToast('成功取消自动续费', 'success');
    onEnded();
  };
  return (
    <ConfirmDialog
      title="取消订阅"
      description="取消后将不再自动续费，当前会员权益到期前仍可使用。确定取消吗？"
      confirmText="确认取消"
      busyText="处理中..."
      onClose={onClose}
      onConfirm={cancel}
    />
  );
}
