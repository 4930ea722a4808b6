import { CircleQuestionMark } from 'lucide-react';
import { Tooltip } from '@/design/controls/tooltip';
import styles from './profile.module.css';

interface Props {
  /** Points for one company. */
  unlockPoints: number;
  isAgentAcquired: boolean;
}

/** The price of a contact search. It is separate from the button that spends the points, so pressing it is safe. */
export function ContactsPricingHint({ unlockPoints, isAgentAcquired }: Props) {
  const text = isAgentAcquired
    ? `该潜客由智能体获客发现，联系人挖掘/解锁价（${unlockPoints} 小鱼干/家）；未找到有效联系人不扣费`
    : `按实际查得结果扣费，未找到有效联系人不扣费（${unlockPoints} 小鱼干/家）`;
  return (
    <Tooltip content={text}>
      <button
        type="button"
        className={styles.hint}
        aria-label={text}
        // A press would hide the tooltip.
        onPointerDown={(event) => event.stopPropagation()}
      >
        <CircleQuestionMark size={14} aria-hidden />
      </button>
    </Tooltip>
  );
}
