import { useState } from 'react';
import { SUPPORT_WECHAT_QR_URI } from '@/core/web-address';
import { useDouble11PromoWindow } from '../double11-promo';
import { getAppStore } from '../phone/app-store';
import styles from './centre.module.css';
import { CreditPromoQrPreviewModal } from './CreditPromoQrPreviewModal';

/** The banner of the current promotion; without one, of a new feature. */
export function Promotion({ isCompact }: { isCompact: boolean }) {
  const isOn = useDouble11PromoWindow() && !getAppStore();
  const [isOpen, setOpen] = useState(false);
  if (!isOn)
    return (
      <section className={styles.promotion} aria-label="会员权益升级">
        <span>会员权益升级</span>
        <h2>知识库功能全新上线</h2>
        <p>从挖掘潜客到自动触达，一条链路打通</p>
      </section>
    );
  return (
    <section
      className={styles.promotion}
      aria-label="双11钜惠"
      data-has-code={Boolean(SUPPORT_WECHAT_QR_URI) || undefined}
    >
      <span>双11钜惠 错过就要再等1年</span>
      <h2>最高立省2,133元</h2>
      <p>买1年送2个月会员，买1个月送5天会员</p>
      {SUPPORT_WECHAT_QR_URI ? (
        <button type="button" aria-label="预览客服二维码" onClick={() => setOpen(true)}>
          <img src={SUPPORT_WECHAT_QR_URI} alt="客服企微二维码" />
          购买会员后添加客服领取
        </button>
      ) : null}
      <CreditPromoQrPreviewModal
        isOpen={isOpen}
        isCompact={isCompact}
        address={SUPPORT_WECHAT_QR_URI}
        onClose={() => setOpen(false)}
      />
    </section>
  );
}
