import { ChevronDown, ChevronUp } from 'lucide-react';
import { Children, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { formatAgentChipsExpandLabel, resolveAgentChipsOverflow, type ChipsOverflow } from './chips-overflow';
import styles from './chips-row.module.css';

interface OutreachAgentChipsRowProps {
  label?: ReactNode;
  /** Each chip must be a direct child. */
  children: ReactNode;
  trailing?: ReactNode;
}
const EMPTY_METRICS: ChipsOverflow = { collapsedHeight: 0, hiddenCount: 0 };

/** Shows chips on one line, with a button that expands the hidden ones. */
export function OutreachAgentChipsRow(props: OutreachAgentChipsRowProps) {
  const { label, children, trailing } = props;
  const count = Children.toArray(children).length;
  const chips = useRef<HTMLDivElement>(null);
  const [isExpanded, setExpanded] = useState(false);
  const [overflow, setOverflow] = useState(EMPTY_METRICS);
  /**
   * The number of chips when they last needed a second line. The toggle then stays until their number changes: it takes space
   * itself, so removing it when they fit could make them overflow again, and it would flicker.
   */
  const [overflowingCount, setOverflowingCount] = useState<number | null>(null);
  const hasOverflow = overflowingCount === count;

  const measure = () => {
    const positions = Array.from((chips.current?.children ?? []) as Iterable<HTMLElement>, (chip) => ({
      y: chip.offsetTop,
      height: chip.offsetHeight,
    }));
    const next = resolveAgentChipsOverflow(positions);
    setOverflow((current) =>
      current.collapsedHeight === next.collapsedHeight && current.hiddenCount === next.hiddenCount
        ? current
        : next,
    );
    if (next.hiddenCount) setOverflowingCount(positions.length);
  };
  // Chips also change their width when a name or count changes.
  useLayoutEffect(measure, [children]);
  useOnLayout(chips, measure);

  const Chevron = isExpanded ? ChevronUp : ChevronDown;
  const isClipped = !isExpanded && hasOverflow && overflow.collapsedHeight > 0;
  return (
    <div className={styles.row}>
      <span className={styles.label} style={{ minHeight: overflow.collapsedHeight }}>
        {label}
      </span>
      <div
        ref={chips}
        className={styles.chips}
        style={isClipped ? { height: Math.ceil(overflow.collapsedHeight) } : undefined}
        data-cut={isClipped || undefined}
        // Expands the row when a hidden chip gets keyboard focus.
        onFocus={({ target }) => {
          const chip = [...(chips.current?.children ?? [])].find((child) => child.contains(target));
          if (isClipped && chip instanceof HTMLElement && chip.offsetTop > 0) setExpanded(true);
        }}
      >
        {children}
      </div>
      {hasOverflow || isExpanded ? (
        <button
          type="button"
          className={styles.toggle}
          aria-label={isExpanded ? '收起助手筛选' : '展开全部助手筛选'}
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? '收起' : formatAgentChipsExpandLabel(overflow.hiddenCount)}
          <Chevron size={14} aria-hidden />
        </button>
      ) : null}
      {trailing}
    </div>
  );
}
