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

/** A bar for each part of a long text: where the reader is, and the way to another place. */
export function OutlineRail<Item>(props: OutlineRailProps<Item>) {
  const { label, items, keyOf, nameOf, activeIndex, side, renderPreview, onPress, className } = props;
  const [height, setHeight] = useState(0);
  const [hovered, setHovered] = useState<number | null>(null);
  const rail = useRef<HTMLElement>(null);
  useOnLayout(rail, (event) => setHeight(Math.round(event.nativeEvent.layout.height)));
  const keys = useOneTabStop(rail);
  const shown = getOutlineWindow(items, activeIndex, barsThatFit(height));
  const leave = (index: number) => setHovered((now) => (now === index ? null : now));
  return (
    // The bars are the controls; the rail only passes the focus on.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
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
            onFocus={() => setHovered(index)}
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
