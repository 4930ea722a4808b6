import { Coins } from '@/credit/Coins';
import { GeneralPressable } from '@/design/controls/pressable';
import { getLocalImageSource } from '@/platform/local-image';
import type { PointsNoticeText } from './credit-notices';
import styles from './notices.module.css';

const COINS = { single: 1, double: 2, triple: 3 } as const;

interface PointsCardProps extends PointsNoticeText {
  onClose: () => void;
}

/** Shows how many points the user has received, and for what. */
export const PointsCard = ({ preText, points, postText, imagePath, fishType, onClose }: PointsCardProps) => (
  <section className={styles.card} role="status">
    <img src={getLocalImageSource(imagePath).uri} width={56} height={56} alt="" />
    <p>
      {preText}
      <span>
        <Coins count={COINS[fishType]} />
        <b>{points}</b> {postText}
      </span>
    </p>
    <GeneralPressable className={styles.gotIt} onPress={onClose}>
      知道了
    </GeneralPressable>
  </section>
);
