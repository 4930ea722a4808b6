import { useRef, useState, type ReactNode } from 'react';
import { useOneTabStop } from '../group';
import { useOnLayout } from '../layout-event';
import { classes } from '../style';
import { barsThatFit, getOutlineWindow } from './outline-window';
import styles from './outline-rail.module.css';

interface OutlineRailProps<Item> {
  /** What it leads through, for screen readers. */
  label: string;
  items: readonly Item[];
  keyOf: (item: Item) => string;
  nameOf: (item: Item) => string;
  /** Where the reader is; -1 while unknown. */
  activeIndex: number;
  /** The edge it stands at; the preview opens towards the text. */
  side: 'left' | 'right';
  /** Shown while the pointer or the focus is on the bar. */
  renderPreview: (item: Item) => ReactNode;
  onPress: (key: string) => unknown;
  /** Says where it stands, and may set `--preview-width` and `--preview-height`. */
  className?: string | undefined;
}

/** How far the wheel turns for one bar, in px. */
const WHEEL_STEP = 20;

/**
 * A bar for each part of a long text: where the reader is, and the way to another place. Where not all bars fit, the wheel
 * and the arrow keys lead to the others, until the reader moves on.
 */
export function OutlineRail<Item>(props: OutlineRailProps<Item>) {
  const { label, items, keyOf, nameOf, activeIndex, side, renderPreview, onPress, className } = props;
  const [height, setHeight] = useState(0);
  const [hovered, setHovered] = useState<number | null>(null);
  const rail = useRef<HTMLElement>(null);
  useOnLayout(rail, (event) => setHeight(Math.round(event.nativeEvent.layout.height)));
  const keys = useOneTabStop(rail);
  const [looked, setLooked] = useState({ at: activeIndex, from: activeIndex });
  const middle = looked.from === activeIndex ? looked.at : activeIndex;
  const lookAt = (index: number) =>
    setLooked({ at: Math.max(0, Math.min(items.length - 1, index)), from: activeIndex });
  const turned = useRef(0);
  const turn = ({ deltaY }: { deltaY: number }) => {
    turned.current += deltaY;
    const bars = Math.trunc(turned.current / WHEEL_STEP);
    turned.current -= bars * WHEEL_STEP;
    if (bars) lookAt(middle + bars);
  };
  const shown = getOutlineWindow(items, middle, barsThatFit(height));
  const leave = (index: number) => setHovered((now) => (now === index ? null : now));
  return (
    // The bars are the controls; the rail only passes the focus on.
    <nav ref={rail} className={classes(styles.rail, className)} data-side={side} aria-label={label} {...keys}>
      {shown.items.map((item, at) => {
        const index = shown.startIndex + at;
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
            onWheel={turn}
            onFocus={(event) => {
              setHovered(index);
              if (event.target.matches(':focus-visible')) lookAt(index);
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
