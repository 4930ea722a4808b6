import { ReceiptText } from 'lucide-react';
import { memo, useState } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { GeneralPressable } from '@/design/controls/pressable';
import { useIsPhone } from '@/design/theme';
import { formatUtcToLocal } from '@/platform/time';
import type { PointsFlow } from './api';
import styles from './credit-detail.module.css';
import {
  formatPointsDelta,
  hasOriginalPoints,
  parsePointsValue,
  resolveCreditDetailTitle,
} from './entry-texts';

export const LedgerEntry = memo(function LedgerEntry({ entry }: { entry: PointsFlow }) {
  const { total_points, original_total_points, created_at, expire_at } = entry;
  const isGain = parsePointsValue(total_points) > 0;
  return (
    <li className={styles.entry}>
      <div className={styles.what}>
        <span className={styles.title}>
          <span className={styles.name}>{resolveCreditDetailTitle(entry)}</span>
          {entry.points_details?.length ? <Breakdown entry={entry} /> : null}
        </span>
        <time>{formatUtcToLocal(created_at, 'yyyy-mm-dd hh:MM')}</time>
      </div>
      <div className={styles.change}>
        <span>
          {hasOriginalPoints(original_total_points) ? (
            <s>{formatPointsDelta(original_total_points)}</s>
          ) : null}
          <b data-gain={isGain || undefined}>{formatPointsDelta(total_points)}</b>
        </span>
        {isGain && expire_at ? <time>{formatUtcToLocal(expire_at, 'yyyy/mm/dd hh:MM')}过期</time> : null}
      </div>
    </li>
  );
});

/** Opens on hover. A press keeps it open, so that the number can be copied. */
function Breakdown({ entry }: { entry: PointsFlow }) {
  const [open, setOpen] = useState<'hover' | 'pressed' | null>(null);
  const isCompact = useIsPhone();
  const hover = (next: typeof open) => () => (isCompact || open === 'pressed' ? undefined : setOpen(next));
  return (
    <GeneralPopover
      visible={open !== null}
      dismissOnOutsidePress={open === 'pressed'}
      onOpenChange={() => setOpen(null)}
      placement="right-start"
      offset={15}
      content={<Charges entry={entry} />}
    >
      <GeneralPressable
        className={styles.more}
        accessibilityLabel="积分扣除明细"
        webDomProps={{ onMouseEnter: hover('hover'), onMouseLeave: hover(null) }}
        onPress={() => setOpen(open === 'pressed' ? null : 'pressed')}
      >
        <ReceiptText size={20} strokeWidth={1.5} aria-hidden />
      </GeneralPressable>
    </GeneralPopover>
  );
}

const Charges = ({ entry: { flow_no, points_details } }: { entry: PointsFlow }) => (
  <div className={styles.charges}>
    <h3>积分扣除明细</h3>
    <p>{flow_no ? `流水号：${flow_no}` : ''}</p>
    <ul>
      {points_details?.map(({ title, points, original_points }, index) => (
        // The lines of an entry never change.
        <li key={index}>
          <span>{title}</span>
          <span>
            {hasOriginalPoints(original_points) ? <s>{original_points}</s> : null}
            {points}
          </span>
        </li>
      ))}
    </ul>
  </div>
);
