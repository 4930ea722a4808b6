import { useRef, useState, type ReactNode } from 'react';
import { useOneTabStop } from '../group';
import { useOnLayout } from '../layout-event';
import { classes } from '../style';
import { countFittingBars, getOutlineWindow } from './outline-window';
import styles from './outline-rail.module.css';

interface OutlineRailProps<Item> {
  /** The accessible name. */
  label: string;
  items: readonly Item[];
  keyOf: (item: Item) => string;
  nameOf: (item: Item) => string;
  /** The current item, or -1 while unknown. */
  activeIndex: number;
  /** The edge at which the rail is placed; previews open towards the text. */
  side: 'left' | 'right';
  /** Shown for the hovered or focused bar. */
  renderPreview: (item: Item) => ReactNode;
  onPress: (key: string) => unknown;
  /** Positions the rail; may set `--preview-width` and `--preview-height`. */
  className?: string | undefined;
}

/** Wheel distance that scrolls by one bar, in px. */
const WHEEL_STEP = 20;

/**
 * A narrow outline of a long text with one bar for each part; a press scrolls there. If not all bars fit, the wheel and
 * the arrow keys scroll the rail until the active item changes.
 */
export function OutlineRail<Item>(props: OutlineRailProps<Item>) {
  const { label, items, keyOf, nameOf, activeIndex, side, renderPreview, onPress, className } = props;
  const [height, setHeight] = useState(0);
  const [hovered, setHovered] = useState<number | null>(null);
  const rail = useRef<HTMLElement>(null);
  useOnLayout(rail, (event) => setHeight(Math.round(event.nativeEvent.layout.height)));
  const keys = useOneTabStop(rail);
  /** The item that the rail was scrolled to, valid while `activeIndex` is unchanged. */
  const [scrolled, setScrolled] = useState({ center: activeIndex, activeIndex });
  const center = scrolled.activeIndex === activeIndex ? scrolled.center : activeIndex;
  const scrollTo = (index: number) =>
    setScrolled({ center: Math.max(0, Math.min(items.length - 1, index)), activeIndex });
  const wheelDistance = useRef(0);
  const handleWheel = ({ deltaY }: { deltaY: number }) => {
    wheelDistance.current += deltaY;
    const bars = Math.trunc(wheelDistance.current / WHEEL_STEP);
    wheelDistance.current -= bars * WHEEL_STEP;
    if (bars) scrollTo(center + bars);
  };
  const visible = getOutlineWindow(items, center, countFittingBars(height));
  const leave = (index: number) => setHovered((current) => (current === index ? null : current));
  return (
    // The bars are the controls; the rail only handles their arrow keys.
    <nav
      ref={rail}
      className={classes(styles.rail, className)}
      data-side={side}
      data-tab-only=""
      aria-label={label}
      {...keys}
    >
      {visible.items.map((item, offset) => {
        const index = visible.startIndex + offset;
        return (
          <button
            key={keyOf(item)}
            type="button"
            className={styles.item}
            aria-label={`跳转到：${nameOf(item)}`}
            aria-current={index === activeIndex || undefined}
            onClick={() => onPress(keyOf(item))}
            onPointerEnter={() => setHovered(index)}
            onPointerLeave={() => leave(index)}
            onWheel={handleWheel}
            onFocus={(event) => {
              setHovered(index);
              if (event.target.matches(':focus-visible')) scrollTo(index);
            }}
            onBlur={() => leave(index)}
          >
            <i />
            {index === hovered ? <span className={styles.preview}>{renderPreview(item)}</span> : null}
          </button>
        );
      })}
    </nav>
  );
}
