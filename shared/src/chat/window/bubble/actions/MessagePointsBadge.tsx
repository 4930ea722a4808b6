import { useState } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { GeneralPressable } from '@/design/controls/pressable';
import { PointsCoin } from '@/design/icons-product';
import { textOrEmpty } from '@/platform/read-value';
import styles from './actions.module.css';
import { signedPoints, type PointsDetail, type PointsNote } from './points';

/** Shows the cost of an answer; a press opens the details. */
export function MessagePointsBadge({ cost }: { cost: PointsNote }) {
  const [isOpen, setIsOpen] = useState(false);
  if (cost.kind === 'free') {
    return (
      <span className={styles.points}>
        <PointsCoin size={16} />
        免费
      </span>
    );
  }
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setIsOpen}
      placement="right-start"
      offset={4}
      content={<PointsDetails details={cost.details} />}
    >
      <GeneralPressable
        className={styles.points}
        accessibilityLabel={`消耗 ${cost.total} 小鱼干，查看明细`}
        webDomProps={{ 'aria-expanded': isOpen }}
        onPress={() => setIsOpen(!isOpen)}
      >
        <PointsCoin size={16} />
        <b>{cost.total}</b>
      </GeneralPressable>
    </GeneralPopover>
  );
}

function PointsDetails({ details }: { details: readonly PointsDetail[] }) {
  return (
    <div className={styles.details} role="status">
      <h3>积分扣除明细</h3>
      <dl>
        {details.map(({ title, points }, index) => (
          // Titles are not unique.
          <div key={index}>
            <dt>{textOrEmpty(title)}</dt>
            <dd>{signedPoints(points)}</dd>
          </div>
        ))}
      </dl>
    </div>
  );
}
