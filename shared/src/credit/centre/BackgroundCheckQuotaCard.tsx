import { PointsCoin } from '@/design/icons-product';
import { formatUtcToLocal } from '@/platform/time';
import { useCreditContext } from '../store';
import styles from './centre.module.css';

/** Shown if the service sends 0. */
const FALLBACK_PRICE = 10;

/** The remaining free background checks, and the price of further ones. */
export function BackgroundCheckQuotaCard() {
  const quota = useCreditContext((state) => state.backgroundCheckQuota);
  if (!quota || quota.is_enterprise) return null;
  const { free_remaining: remaining, free_total: total, point_price, expire_at } = quota;
  const price = point_price > 0 ? point_price : FALLBACK_PRICE;
  return (
    <section className={styles.quota} aria-label="免费背调">
      <header>
        <PointsCoin size={18} />
        <h2>免费背调</h2>
        <span data-used-up={remaining === 0 || undefined}>
          <b>{remaining}</b>/ {total} 次
        </span>
      </header>
      <p>
        {remaining === 0
          ? `免费次数已用完，之后每次背调消耗 ${price} 小鱼干。`
          : `免费额度随会员到期失效；超出后每次背调消耗 ${price} 小鱼干。`}
      </p>
      <footer>
        <span>额度到期：{expire_at ? formatUtcToLocal(expire_at, 'yyyy-mm-dd') : '跟随会员到期时间'}</span>
        <span>
          超额单价：
          <PointsCoin size={14} />
          {price} 小鱼干 / 次
        </span>
      </footer>
    </section>
  );
}
