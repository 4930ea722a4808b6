import { ChevronLeft, ChevronRight } from 'lucide-react';
import {
  useEffect,
  useRef,
  useState,
  type CSSProperties,
  type HTMLAttributes,
  type ReactNode,
  type UIEvent,
} from 'react';
import { useOnLayout, type LayoutCallback } from '../layout-event';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { classes, flattenStyle, type StyleProp } from '../style';
import {
  BUTTON_HALF,
  clampOffset,
  DEFAULT_SCROLL_STEP_RATIO,
  hiddenSides,
  type ScrollRecord,
} from './scroll-position';
import styles from './scroll.module.css';

export interface GeneralHorizontalScrollViewProps extends Omit<
  HTMLAttributes<HTMLDivElement>,
  'style' | 'onScroll' | 'children'
> {
  children?: ReactNode;
  /** Part of the visible width that one press scrolls; `scrollStepPx` wins. */
  scrollStepRatio?: number;
  scrollStepPx?: number | undefined;
  hideScrollButtons?: boolean;
  /** The buttons stay in view while the page scrolls past a tall table. */
  stickyButtons?: boolean;
  stickyTop?: number | string;
  /** Instead of round buttons the content fades out at its edges, and the whole edge can be pressed. */
  fadesOut?: boolean;
  scrollEnabled?: boolean;
  style?: StyleProp;
  contentContainerStyle?: StyleProp;
  onScroll?: (event: UIEvent<HTMLDivElement>) => void;
  onLayout?: LayoutCallback;
  onContentSizeChange?: (width: number, height: number) => void;
}

/** Wide content that scrolls sideways, with a round button at each edge behind which there is more. */
export function GeneralHorizontalScrollView({
  children,
  scrollStepRatio = DEFAULT_SCROLL_STEP_RATIO,
  scrollStepPx,
  hideScrollButtons = false,
  stickyButtons = true,
  stickyTop = `calc(50vh - ${BUTTON_HALF}px)`,
  fadesOut = false,
  scrollEnabled = true,
  style,
  contentContainerStyle,
  onScroll,
  onLayout,
  onContentSizeChange,
  className,
  ...further
}: GeneralHorizontalScrollViewProps) {
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const [record, setRecord] = useState<ScrollRecord>({ contentWidth: 0, containerWidth: 0, scrollX: 0 });
  const change = (part: Partial<ScrollRecord>) =>
    setRecord((now) => {
      const next = { ...now, ...part };
      return { ...next, scrollX: clampOffset(next) };
    });

  useOnLayout(view, (event) => {
    change({ containerWidth: event.nativeEvent.layout.width });
    onLayout?.(event);
  });
  useOnLayout(content, ({ nativeEvent: { layout } }) => {
    change({ contentWidth: layout.width });
    onContentSizeChange?.(layout.width, layout.height);
  });
  useEffect(() => {
    if (!scrollEnabled && view.current) view.current.scrollLeft = 0;
  }, [scrollEnabled]);

  const sides = hiddenSides(record);
  const shown = !hideScrollButtons && scrollEnabled;
  const step = scrollStepPx ?? record.containerWidth * scrollStepRatio;
  const scrollBy = (distance: number) => {
    const left = clampOffset(record, record.scrollX + distance);
    view.current?.scrollTo?.({ left, behavior: 'smooth' });
    change({ scrollX: left });
  };
  const isSticky = stickyButtons && !fadesOut;
  const rail: CSSProperties = isSticky ? { top: stickyTop } : {};
  const look = styles[fadesOut ? 'edge' : 'button'];
  return (
    <div className={styles['frame']}>
      <div className={isSticky ? styles['rail'] : styles['cover']} style={rail}>
        {shown && sides.left ? (
          <GeneralPressable
            className={classes(look, styles['left'])}
            hoverType="opacity"
            accessibilityLabel="向左滚动"
            onPress={() => scrollBy(-step)}
          >
            <ChevronLeft size={24} aria-hidden />
          </GeneralPressable>
        ) : null}
        {shown && sides.right ? (
          <GeneralPressable
            className={classes(look, styles['right'])}
            hoverType="opacity"
            accessibilityLabel="向右滚动"
            onPress={() => scrollBy(step)}
          >
            <ChevronRight size={24} aria-hidden />
          </GeneralPressable>
        ) : null}
      </div>
      <div
        {...further}
        ref={view}
        className={classes(styles['view'], !scrollEnabled && styles['still'], className)}
        style={flattenStyle(style)}
        onScroll={(event) => {
          change({ scrollX: event.currentTarget.scrollLeft });
          onScroll?.(event);
        }}
      >
        <div ref={content} className={styles['content']} style={flattenStyle(contentContainerStyle)}>
          {children}
        </div>
      </div>
    </div>
  );
}
