import { useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { PointsCoin } from '@/design/icons-product';
import { Loaded } from '@/design/screen';
import { getPointsPackages, type PointsPackage } from '../payment/api';
import styles from './centre.module.css';

/** Points on top of a membership. */
export function PointsPackages({ onBuy }: { onBuy: (sold: PointsPackage) => void }) {
  const reading = useReading(['credit', 'points-packages'], getPointsPackages);
  return (
    <Loaded reading={reading} name="充值套餐">
      {({ items }) => (
        <ul className={styles.packages}>
          {items.map((sold) => (
            <li key={sold.package_code}>
              <PointsCoin size={28} />
              <span>
                <b>{sold.package_points.toLocaleString()}</b> 小鱼干
              </span>
              <Button size="small" onClick={() => onBuy(sold)}>
                ¥{sold.package_price.toLocaleString()} 购买
              </Button>
            </li>
          ))}
        </ul>
      )}
    </Loaded>
  );
}
