import { X } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '@/design/controls/button';
import { showGlobalToast } from '@/design/theme';
import type { Purchase } from '../payment/api';
import { CreditQrcodeModal } from '../payment/CreditQrcodeModal';
import styles from './centre.module.css';
import { getIsMobileParamFromWindow } from './is-embedded';
import { PointsPackages } from './PointsPackages';

interface Choice {
  purchase: Purchase;
  amount: number;
}

/** Where memberships and points are bought. It fills a dialog, a page, or the client's preview. */
export function MembershipCentre({ onClose }: { onClose: () => void }) {
  const [isEmbedded] = useState(getIsMobileParamFromWindow);
  const [choice, setChoice] = useState<Choice | null>(null);
  const leave = () => setChoice(null);
  return (
    <div className={styles.centre}>
      {isEmbedded ? null : (
        <header className={styles.head}>
          <h1>会员中心</h1>
          <IconButton Icon={X} label="关闭会员中心" onClick={onClose} />
        </header>
      )}
      <section>
        <h2>加购小鱼干</h2>
        <PointsPackages
          onBuy={({ package_code: packageCode, package_price: amount }) =>
            setChoice({ purchase: { kind: 'points', packageCode, count: 1 }, amount })
          }
        />
      </section>
      <CreditQrcodeModal
        purchase={choice?.purchase ?? null}
        amount={choice?.amount ?? 0}
        onClose={leave}
        onSuccess={() => {
          leave();
          showGlobalToast('支付成功', 'success');
        }}
        onError={(text) => {
          leave();
          showGlobalToast(text, 'error');
        }}
      />
    </div>
  );
}
