import { CircleArrowRight } from 'lucide-react';
import type { CSSProperties } from 'react';
import { DiscountLabel } from '@/design/controls/card';
import styles from './prospects.module.css';

interface OutreachSeaEmptyHintProps {
  text?: string;
  actionText?: string;
  accessibilityLabel?: string;
  width?: number;
  onAction: () => void;
}

/** A bubble on an empty `FlowCard` with a button to add companies. */
export const OutreachSeaEmptyHint = (props: OutreachSeaEmptyHintProps) => {
  const { text = '公海空了', actionText = '去添加', width = 156, onAction } = props;
  const size: CSSProperties & Record<'--hint-width', string> = { '--hint-width': `${width}px` };
  return (
    <div className={styles.anchor} style={size}>
      <DiscountLabel
        text={text}
        left={4}
        top={-32}
        transform="0deg"
        width={width}
        bg="color-mix(in srgb, var(--c-red) 86%, transparent)"
        color="#fff"
        fontSize={14}
        fontWeight="600"
        backdropBlur={10}
      >
        <button
          type="button"
          className={styles.hint}
          aria-label={props.accessibilityLabel ?? actionText}
          onClick={onAction}
        >
          {actionText}
          <CircleArrowRight size={16} aria-hidden />
        </button>
      </DiscountLabel>
    </div>
  );
};
