import { Minus, Plus } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useReading } from '@/core/reading';
import { IconButton } from '@/design/controls/button';
import { PointsCoin } from '@/design/icons-product';
import { Loaded } from '@/design/screen';
import { formatCount } from '@/platform/format-count';
import { Coins } from '../Coins';
import { getRechargePackages, type PointsPackage } from '../payment/api';
import { getAppStore } from '../phone/app-store';
import { resolvePointsIosProductId } from '../phone/products';
import { formatPrice } from '../prices';
import styles from './add-on.module.css';

/** Covers the commission of the App Store. */
const IOS_POINTS_PRICE_MULTIPLIER = 1.2;
const getDisplayPointsPackagePrice = (price: number): number =>
  price * (getAppStore() ? IOS_POINTS_PRICE_MULTIPLIER : 1);

interface AddOnProps {
  isCompact: boolean;
  onBuy: (packageInfo: PointsPackage, count: number) => void;
}

/** Sells the first package of extra points, in any quantity. */
export function AddOn({ isCompact, onBuy }: AddOnProps) {
  const reading = useReading(['credit', 'points-packages'], getRechargePackages);
  return (
    <Loaded reading={reading} name="加量包">
      {({ items: [packageInfo] }) =>
        packageInfo ? <Package packageInfo={packageInfo} isCompact={isCompact} onBuy={onBuy} /> : null
      }
    </Loaded>
  );
}

function Package({ packageInfo, isCompact, onBuy }: AddOnProps & { packageInfo: PointsPackage }) {
  const [count, setCount] = useState(1);
  const { package_points: points } = packageInfo;
  const appStore = getAppStore();
  const price = getDisplayPointsPackagePrice(packageInfo.package_price);
  const productId = resolvePointsIosProductId(packageInfo.package_code, packageInfo.ios_product_id);
  useEffect(() => {
    if (productId) appStore?.prefetchProducts([productId]);
  }, [appStore, productId]);
  const toPay = (count * price).toLocaleString('zh-CN', {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
  });
  return (
    <section className={styles.addOn} data-compact={isCompact || undefined} aria-label="加量包">
      {isCompact ? null : <span className={styles.ribbon}>不限购</span>}
      <div className={styles.what}>
        <h2>加量包</h2>
        <p>
          ¥ <b>{formatPrice(price, 0)}</b> /
          <PointsCoin size={16} />
          {formatCount(points)}
        </p>
        <small>{isCompact ? '小鱼干 · 长期有效' : '小鱼干 · 2年内有效'}</small>
      </div>
      <div className={styles.count}>
        <IconButton Icon={Minus} label="减少" disabled={count === 1} onClick={() => setCount(count - 1)} />
        <output aria-label="数量">{count}</output>
        <IconButton Icon={Plus} label="增加" onClick={() => setCount(count + 1)} />
      </div>
      <p className={styles.sum}>
        <Coins count={count} />
        {formatCount(count * points)}
      </p>
      <button type="button" className={styles.pay} onClick={() => onBuy(packageInfo, count)}>
        <span>¥ {toPay}</span>
        去支付
      </button>
    </section>
  );
}
