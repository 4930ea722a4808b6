import { GeneralPressable } from '@/design/controls/pressable';
import { PointsCoin } from '@/design/icons-product';
import { getLocalImageSource } from '@/platform/local-image';
import type { CreditNotificationCardProps } from '../../slots';
import styles from './notices.module.css';

const COINS = { single: 1, double: 2, triple: 3 } as const;

/** Points have arrived: how many, and what for. */
export const PointsCard = ({
  preText,
  points,
  postText,
  imagePath,
  fishType,
  onClose,
}: CreditNotificationCardProps) => (
  <section className={styles.card} role="status">
    <img src={getLocalImageSource(imagePath).uri} width={40} height={40} alt="" />
    <p>
      {preText}
      <span>
        <i>
          {Array.from({ length: COINS[fishType] }, (_, index) => (
            <PointsCoin key={index} size={16} />
          ))}
        </i>
        <b>{points}</b> {postText}
      </span>
    </p>
    <GeneralPressable className={styles.gotIt} onPress={onClose}>
      知道了
    </GeneralPressable>
  </section>
);
