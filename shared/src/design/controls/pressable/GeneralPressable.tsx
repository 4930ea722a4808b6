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

export interface PressState {
  hovered: boolean;
  pressed: boolean;
  focused: boolean;
}
export type PressEvent = MouseEvent<HTMLDivElement>;

export interface PressableProps {
  onPress?: ((event: PressEvent) => unknown) | undefined;
  disabled?: boolean | undefined;
  hoverEnabled?: boolean;
  hoverType?: 'color' | 'opacity' | 'shadow';
  hoverStyle?: StyleProp;
  disabledOpecity?: number;
  focusRing?: 'outer' | 'inset' | 'none';
  /** true: a stop of the tab key; false: none; absent: a stop when it can be pressed. */
  focusable?: boolean | undefined;
  /** Accepted, without effect. */
  showFocusRing?: boolean;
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

const REST: PressState = { hovered: false, pressed: false, focused: false };

/**
 * The base of everything that can be pressed. It is no `<button>`, because pressables stand inside each other (a
 * remove button in a chip in a select): the innermost one that can be pressed gets the press, alone. Enter and
 * Space press it, the tab key reaches it, and the page draws the one focus ring of the client around it.
 * Hover looks come from the style sheet; only `hoverStyle` and a content function make it redraw on hover.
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
  useImperativeHandle(ref, () => element.current as HTMLDivElement);
  useOnLayout(element, onLayout);

  const [state, setState] = useState(REST);
  const tracked = Boolean(hoverStyle) || typeof children === 'function';
  const mark = (change: Partial<PressState>) => {
    if (tracked) setState((now) => ({ ...now, ...change }));
  };

  const reachable = focusable ?? Boolean(onPress);
  const lively = hoverEnabled && !disabled;
  const shown = disabled ? REST : state;
  const content = typeof children === 'function' ? children(shown) : children;

  const press = (event: PressEvent) => {
    webDomProps?.onClick?.(event);
    if (!onPress && !disabled) return;
    event.stopPropagation();
    if (!disabled) onPress?.(event);
  };
  const keyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    webDomProps?.onKeyDown?.(event);
    if (event.target !== event.currentTarget || event.defaultPrevented || isComposing(event)) return;
    if (!onPress || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    if (event.key === 'Enter' && !event.repeat) event.currentTarget.click();
    if (event.key === ' ') mark({ pressed: true });
  };
  const keyUp = (event: KeyboardEvent<HTMLDivElement>) => {
    webDomProps?.onKeyUp?.(event);
    if (event.target !== event.currentTarget || event.defaultPrevented || event.key !== ' ') return;
    mark({ pressed: false });
    if (onPress) event.currentTarget.click();
  };

  const look: CSSProperties = {
    ...flattenStyle(style),
    ...(disabled ? { opacity: disabledOpecity, cursor: 'not-allowed' } : null),
    ...(lively && (state.hovered || state.pressed) ? flattenStyle(hoverStyle) : null),
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- it has a role whenever it can be pressed
    <div
      ref={element}
      role={accessibilityRole ?? (onPress || disabled ? 'button' : undefined)}
      tabIndex={reachable && !disabled ? 0 : focusable === false || reachable ? -1 : undefined}
      aria-label={accessibilityLabel}
      aria-disabled={disabled || undefined}
      data-testid={testID}
      id={nativeID}
      data-sw-ring={focusRing === 'outer' ? undefined : focusRing}
      {...webDomProps}
      className={classes(
        styles['pressable'],
        lively && styles[hoverType],
        !hoverEnabled && styles['still'],
        className,
        webDomProps?.className,
      )}
      style={{ ...look, ...webDomProps?.style }}
      onClick={press}
      onKeyDown={keyDown}
      onKeyUp={keyUp}
      onPointerEnter={(event) => {
        webDomProps?.onPointerEnter?.(event);
        mark({ hovered: true });
      }}
      onPointerLeave={(event) => {
        webDomProps?.onPointerLeave?.(event);
        mark({ hovered: false, pressed: false });
      }}
      onPointerDown={(event) => {
        webDomProps?.onPointerDown?.(event);
        mark({ pressed: true });
      }}
      onPointerUp={(event) => {
        webDomProps?.onPointerUp?.(event);
        mark({ pressed: false });
      }}
      onFocus={(event: FocusEvent<HTMLDivElement>) => {
        webDomProps?.onFocus?.(event);
        if (event.target === event.currentTarget) mark({ focused: true });
      }}
      onBlur={(event: FocusEvent<HTMLDivElement>) => {
        webDomProps?.onBlur?.(event);
        if (event.target === event.currentTarget) mark({ focused: false });
      }}
    >
      {content}
    </div>
  );
}
