/*
 * Wraps a natively scrolling element and decides which edges get a button. The widths of the view
 * and its content and the scroll offset are kept in one state, fed by layout callbacks, scroll
 * events and button presses. Every change goes through `updateScroll`, which keeps the offset
 * within the content. The hidden sides are derived from that state on each render.
 */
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
  getHiddenSides,
  type ScrollState,
} from './scroll-position';
import styles from './scroll.module.css';

/**
 * The omitted attributes are declared again with types of their own. The remaining ones go to the
 * scrolling element, not to the outer frame.
 */
interface GeneralHorizontalScrollViewProps extends Omit<
  HTMLAttributes<HTMLDivElement>,
  'style' | 'onScroll' | 'children'
> {
  children?: ReactNode;
  /** Fraction of the visible width to scroll per press; `scrollStepPx` takes precedence. */
  scrollStepRatio?: number;
  scrollStepPx?: number | undefined;
  hideScrollButtons?: boolean;
  /** Keeps the buttons visible while the page scrolls past a tall table. */
  stickyButtons?: boolean;
  /**
   * Has an effect only with sticky buttons; the default centers them vertically in the window.
   */
  stickyTop?: number | string;
  /** Replaces the round buttons by faded edges that can be pressed. */
  fadesOut?: boolean;
  /**
   * Turning it off also removes the buttons and returns to the start.
   */
  scrollEnabled?: boolean;
  style?: StyleProp;
  contentContainerStyle?: StyleProp;
  onScroll?: (event: UIEvent<HTMLDivElement>) => void;
  onLayout?: LayoutCallback;
  onContentSizeChange?: (width: number, height: number) => void;
}

/** A horizontally scrolling container with a button at each edge that has hidden content. */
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
  ...rest
}: GeneralHorizontalScrollViewProps) {
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  // With zero widths nothing counts as hidden, so no button appears before the first measurement.
  const [scroll, setScroll] = useState<ScrollState>({ contentWidth: 0, containerWidth: 0, scrollX: 0 });
  const updateScroll = (change: Partial<ScrollState>) =>
    setScroll((current) => {
      // Merges before clamping, because a new width can make the old offset invalid. At offset
      // 1400 in content of 2000, a view that grows from 600 to 1000 leaves at most 1000.
      const next = { ...current, ...change };
      return { ...next, scrollX: clampOffset(next) };
    });

  useOnLayout(view, (event) => {
    updateScroll({ containerWidth: event.nativeEvent.layout.width });
    onLayout?.(event);
  });
  useOnLayout(content, ({ nativeEvent: { layout } }) => {
    updateScroll({ contentWidth: layout.width });
    onContentSizeChange?.(layout.width, layout.height);
  });
  useEffect(() => {
    // Without this, content scrolled earlier would stay shifted with no button to bring it back.
    if (!scrollEnabled && view.current) view.current.scrollLeft = 0;
  }, [scrollEnabled]);

  const sides = getHiddenSides(scroll);
  const hasButtons = !hideScrollButtons && scrollEnabled;
  // A view 600 px wide scrolls by 420 px with the default ratio of 0.7.
  const step = scrollStepPx ?? scroll.containerWidth * scrollStepRatio;
  const scrollBy = (distance: number) => {
    // From offset 1260, a step of 420 would lead to 1680; with content of 2000 in a view of 600 it
    // ends at 1400.
    const left = clampOffset(scroll, scroll.scrollX + distance);
    // The optional call tolerates a DOM without `scrollTo`.
    view.current?.scrollTo?.({ left, behavior: 'smooth' });
    // Stores the target without waiting for the animation; the scroll events that follow report
    // the actual offsets.
    updateScroll({ scrollX: left });
  };
  // Faded edges are never sticky, even though `stickyButtons` is on by default.
  const isSticky = stickyButtons && !fadesOut;
  const rail: CSSProperties = isSticky ? { top: stickyTop } : {};
  const buttonClass = styles[fadesOut ? 'edge' : 'button'];
  return (
    <div className={styles['frame']}>
      <div className={isSticky ? styles['rail'] : styles['cover']} style={rail}>
        {hasButtons && sides.left ? (
          <GeneralPressable
            className={classes(buttonClass, styles['left'])}
            hoverType="opacity"
            accessibilityLabel="向左滚动"
            onPress={() => scrollBy(-step)}
          >
            <ChevronLeft size={24} aria-hidden />
          </GeneralPressable>
        ) : null}
        {hasButtons && sides.right ? (
          <GeneralPressable
            className={classes(buttonClass, styles['right'])}
            hoverType="opacity"
            accessibilityLabel="向右滚动"
            onPress={() => scrollBy(step)}
          >
            <ChevronRight size={24} aria-hidden />
          </GeneralPressable>
        ) : null}
      </div>
      <div
        {...rest}
        ref={view}
        className={classes(styles['view'], !scrollEnabled && styles['still'], className)}
        style={flattenStyle(style)}
        onScroll={(event) => {
          // Covers scrolling by touch, wheel or keyboard, which does not pass through `scrollBy`.
          updateScroll({ scrollX: event.currentTarget.scrollLeft });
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
