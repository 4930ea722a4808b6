/*
 * Makes a `div` behave like a button. Mouse and keyboard meet in one click handler: Enter and
 * Space call `click()` on the element, so the rules for bubbling and for disabled elements apply
 * to both. Hover, press and focus are stored only if a hover style or a children function reads
 * them. Each event handler first calls its counterpart in `webDomProps`, which can therefore
 * cancel the key handling with `preventDefault`.
 */
import {
  useImperativeHandle,
  useRef,
  useState,
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
} from 'react';
import { isComposing } from '../input/composition';
import { useOnLayout, type LayoutCallback } from '../layout-event';
import { classes, flattenStyle, type DomProps, type StyleProp } from '../style';
import styles from './pressable.module.css';

interface PressState {
  hovered: boolean;
  pressed: boolean;
  focused: boolean;
}
export type PressEvent = MouseEvent<HTMLDivElement>;

export interface PressableProps {
  /**
   * Without it, an enabled element has no button role by default, and clicks pass through to an
   * outer pressable.
   */
  onPress?: ((event: PressEvent) => unknown) | undefined;
  disabled?: boolean | undefined;
  hoverEnabled?: boolean;
  hoverType?: 'color' | 'opacity' | 'shadow';
  /**
   * Applied while hovered or pressed, on top of `style`, but not while disabled or without
   * `hoverEnabled`.
   */
  hoverStyle?: StyleProp;
  /**
   * Replaces an opacity given in `style`.
   */
  disabledOpecity?: number;
  focusRing?: 'outer' | 'inset' | 'none';
  /** Whether it is a tab stop; by default if it has `onPress`. */
  focusable?: boolean | undefined;
  /** Has no effect; see `focusRing`. */
  showFocusRing?: boolean;
  /**
   * Spread after the role, tab index, label and data attributes, so it can replace them. Its class
   * and style are merged with those of the component, and its style wins.
   */
  webDomProps?: DomProps | undefined;
  accessibilityRole?: string | undefined;
  accessibilityLabel?: string | undefined;
  testID?: string | undefined;
  nativeID?: string | undefined;
  className?: string | undefined;
  style?: StyleProp;
  onLayout?: LayoutCallback;
  children?: ReactNode | ((state: PressState) => ReactNode);
  ref?: Ref<HTMLDivElement>;
}

/**
 * The initial state, and also what a children function receives while the element is disabled,
 * whatever has been tracked.
 */
const IDLE: PressState = { hovered: false, pressed: false, focused: false };

/**
 * The base of clickable elements. Not a `<button>`, because pressables can be nested (a remove button in a chip in a
 * select); only the innermost one handles a press. Supports Enter, Space, Tab and the shared focus ring.
 * Hover styles come from CSS; it renders on hover only with `hoverStyle` or a children function.
 */
export function GeneralPressable({
  onPress,
  disabled = false,
  hoverEnabled = true,
  hoverType = 'color',
  hoverStyle,
  disabledOpecity = 0.4,
  focusRing = 'outer',
  focusable,
  showFocusRing: _,
  webDomProps,
  accessibilityRole,
  accessibilityLabel,
  testID,
  nativeID,
  className,
  style,
  onLayout,
  children,
  ref,
}: PressableProps) {
  const element = useRef<HTMLDivElement>(null);
  // The component needs a ref of its own to observe the layout, so the caller's `ref` is handed
  // the same element here.
  useImperativeHandle(ref, () => element.current as HTMLDivElement);
  useOnLayout(element, onLayout);

  const [state, setState] = useState(IDLE);
  const tracksState = Boolean(hoverStyle) || typeof children === 'function';
  const updateState = (change: Partial<PressState>) => {
    if (tracksState) setState((current) => ({ ...current, ...change }));
  };

  // An explicit `focusable` wins over `onPress`. An enabled tab stop gets `tabIndex` 0; a disabled
  // one, or `focusable={false}`, gets -1; any other element gets none, such as a plain container.
  const isTabStop = focusable ?? Boolean(onPress);
  const hasHoverStyle = hoverEnabled && !disabled;
  const content = typeof children === 'function' ? children(disabled ? IDLE : state) : children;

  const press = (event: PressEvent) => {
    webDomProps?.onClick?.(event);
    // An enabled element without a handler lets the click bubble. A disabled one goes on to stop
    // it, so that clicking a disabled button in a card does not press the card.
    if (!onPress && !disabled) return;
    event.stopPropagation();
    if (!disabled) onPress?.(event);
  };
  const keyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    webDomProps?.onKeyDown?.(event);
    // Keys from nested inputs and pressables bubble up to here, but only those pressed on the
    // element itself count.
    if (event.target !== event.currentTarget || event.defaultPrevented || isComposing(event)) return;
    if (!onPress || (event.key !== 'Enter' && event.key !== ' ')) return;
    // Otherwise Space would also scroll the page.
    event.preventDefault();
    // Holding Enter repeats the key down event; only the first one presses.
    if (event.key === 'Enter' && !event.repeat) event.currentTarget.click();
    if (event.key === ' ') updateState({ pressed: true });
  };
  const keyUp = (event: KeyboardEvent<HTMLDivElement>) => {
    webDomProps?.onKeyUp?.(event);
    if (event.target !== event.currentTarget || event.defaultPrevented || event.key !== ' ') return;
    updateState({ pressed: false });
    // Space presses on release, like a native button, while the key down only shows the pressed
    // state.
    if (onPress) event.currentTarget.click();
  };

  // Later entries win: the disabled look over `style`, and `hoverStyle` over both, although it
  // never meets the disabled look.
  const elementStyle: CSSProperties = {
    ...flattenStyle(style),
    ...(disabled ? { opacity: disabledOpecity, cursor: 'not-allowed' } : null),
    ...(hasHoverStyle && (state.hovered || state.pressed) ? flattenStyle(hoverStyle) : null),
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- has a role whenever it can be pressed
    <div
      ref={element}
      role={accessibilityRole ?? (onPress || disabled ? 'button' : undefined)}
      tabIndex={isTabStop && !disabled ? 0 : focusable === false || isTabStop ? -1 : undefined}
      aria-label={accessibilityLabel}
      aria-disabled={disabled || undefined}
      data-testid={testID}
      id={nativeID}
      data-sw-ring={focusRing === 'outer' ? undefined : focusRing}
      {...webDomProps}
      className={classes(
        styles['pressable'],
        hasHoverStyle && styles[hoverType],
        !hoverEnabled && styles['still'],
        className,
        webDomProps?.className,
      )}
      style={{ ...elementStyle, ...webDomProps?.style }}
      onClick={press}
      onKeyDown={keyDown}
      onKeyUp={keyUp}
      onPointerEnter={(event) => {
        webDomProps?.onPointerEnter?.(event);
        updateState({ hovered: true });
      }}
      onPointerLeave={(event) => {
        webDomProps?.onPointerLeave?.(event);
        // A pointer released outside sends its `pointerup` elsewhere, so the pressed state has to
        // end here.
        updateState({ hovered: false, pressed: false });
      }}
      onPointerDown={(event) => {
        webDomProps?.onPointerDown?.(event);
        updateState({ pressed: true });
      }}
      onPointerUp={(event) => {
        webDomProps?.onPointerUp?.(event);
        updateState({ pressed: false });
      }}
      onFocus={(event: FocusEvent<HTMLDivElement>) => {
        webDomProps?.onFocus?.(event);
        // React focus events bubble, so without this check a focused child would mark its
        // container as focused.
        if (event.target === event.currentTarget) updateState({ focused: true });
      }}
      onBlur={(event: FocusEvent<HTMLDivElement>) => {
        webDomProps?.onBlur?.(event);
        if (event.target === event.currentTarget) updateState({ focused: false });
      }}
    >
      {content}
    </div>
  );
}
