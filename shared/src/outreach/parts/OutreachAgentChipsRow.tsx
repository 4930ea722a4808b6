import { ChevronDown, ChevronUp } from 'lucide-react';
import { Children, useLayoutEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { useOnLayout, type LayoutCallback } from '@/design/controls/layout-event';
import { formatAgentChipsExpandLabel, resolveAgentChipsOverflow, type ChipsOverflow } from './chips-overflow';
import styles from './chips-row.module.css';

interface OutreachAgentChipsRowProps {
  label?: ReactNode;
  /** The chips, each an element of its own. */
  children: ReactNode;
  trailing?: ReactNode;
  style?: CSSProperties;
  onLayout?: LayoutCallback;
}
const EMPTY_METRICS: ChipsOverflow = { collapsedHeight: 0, hiddenCount: 0 };

/** Chips on one line; those that have no room there come with a press. */
export function OutreachAgentChipsRow(props: OutreachAgentChipsRowProps) {
  const { label, children, trailing, style, onLayout } = props;
  const count = Children.toArray(children).length;
  const row = useRef<HTMLDivElement>(null);
  const chips = useRef<HTMLDivElement>(null);
  const [isExpanded, setExpanded] = useState(false);
  const [overflow, setOverflow] = useState(EMPTY_METRICS);
  /** The number of chips with which some had no room. The button takes room itself: it stays, or it would flicker. */
  const [crowdedAt, setCrowdedAt] = useState<number | null>(null);
  const isCrowded = crowdedAt === count;

  const measure = () => {
    const places = Array.from((chips.current?.children ?? []) as Iterable<HTMLElement>, (chip) => ({
      y: chip.offsetTop,
      height: chip.offsetHeight,
    }));
    const next = resolveAgentChipsOverflow(places);
    setOverflow((now) =>
      now.collapsedHeight === next.collapsedHeight && now.hiddenCount === next.hiddenCount ? now : next,
    );
    if (next.hiddenCount) setCrowdedAt(places.length);
  };
  useOnLayout(row, onLayout);
  // A name or a number in a chip may have changed as well as the width.
  useLayoutEffect(measure, [children]);
  useOnLayout(chips, measure);

  const Chevron = isExpanded ? ChevronUp : ChevronDown;
  const isCut = !isExpanded && isCrowded && overflow.collapsedHeight > 0;
  return (
    <div ref={row} className={styles.row} style={style}>
      <span className={styles.label} style={{ minHeight: overflow.collapsedHeight }}>
        {label}
      </span>
      <div
        ref={chips}
        className={styles.chips}
        style={isCut ? { height: Math.ceil(overflow.collapsedHeight) } : undefined}
        data-cut={isCut || undefined}
        // The tab key may reach a chip that is cut off: it opens the row.
        onFocus={({ target }) => {
          const chip = [...(chips.current?.children ?? [])].find((child) => child.contains(target));
          if (isCut && chip instanceof HTMLElement && chip.offsetTop > 0) setExpanded(true);
        }}
      >
        {children}
      </div>
      {isCrowded || isExpanded ? (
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
