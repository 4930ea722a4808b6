import { useRef, type KeyboardEvent, type ReactNode, type SyntheticEvent } from 'react';
import { OverlayPortal, useOverlay } from '@/design/overlay';
import { classes, flattenStyle, type StyleProp } from '../style';
import {
  DEFAULT_ARROW_SIZE,
  DEFAULT_MATCH_TRIGGER_MIN_WIDTH,
  DEFAULT_OFFSET,
  DEFAULT_SAFE_MARGIN,
  POPOVER_CLOSE_MS,
} from './constants';
import { moveTabFocus } from './move-tab-focus';
import type { PopoverPlacement } from './placement';
import styles from './popover.module.css';
import { PopoverContent } from './PopoverContent';
import { usePresence } from './usePresence';

export interface GeneralPopoverProps {
  visible: boolean;
  /** Called with false on an outside press, on Escape, and on Tab if the content has no controls. */
  onOpenChange: (open: boolean) => void;
  /** The trigger. The caller handles its presses and sets `visible`. */
  children: ReactNode;
  content: ReactNode;
  placement?: PopoverPlacement | undefined;
  offset?: number;
  allowFlip?: boolean;
  /** Hides the popover immediately, without a transition. */
  disabled?: boolean;
  /** Minimum distance to the window edges. */
  safeMargin?: number;
  contentStyle?: StyleProp;
  showArrow?: boolean;
  arrowColor?: string;
  arrowSize?: number;
  /** Also applies to Escape and Tab. */
  dismissOnOutsidePress?: boolean;
  /** Renders inside the trigger's box instead of a portal; only the caller can then close it. */
  renderInline?: boolean;
  matchTriggerWidth?: boolean;
  matchTriggerMinWidth?: number;
  triggerStyle?: StyleProp;
}

// React events bubble from portals to the trigger's parents: a press in the menu of a card would press the card.
const stopPropagation = (event: SyntheticEvent) => event.stopPropagation();

/** Floating content beside its trigger; a controlled component. */
export function GeneralPopover({
  visible,
  onOpenChange,
  children,
  content,
  placement = 'bottom',
  offset = DEFAULT_OFFSET,
  allowFlip = true,
  disabled = false,
  safeMargin = DEFAULT_SAFE_MARGIN,
  contentStyle,
  showArrow = false,
  arrowColor = '#FFFFFF',
  arrowSize = DEFAULT_ARROW_SIZE,
  dismissOnOutsidePress = true,
  renderInline = false,
  matchTriggerWidth = false,
  matchTriggerMinWidth = DEFAULT_MATCH_TRIGGER_MIN_WIDTH,
  triggerStyle,
}: GeneralPopoverProps) {
  const trigger = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const open = visible && !disabled;
  const mounted = usePresence(open, POPOVER_CLOSE_MS) && !disabled;
  const isDismissable = open && dismissOnOutsidePress && !renderInline;
  const close = () => onOpenChange(false);
  useOverlay({ open: isDismissable, kind: 'list', onEscape: close });

  const floating = mounted ? (
    <PopoverContent
      trigger={trigger}
      content={box}
      open={open}
      arrowColor={showArrow ? arrowColor : null}
      style={contentStyle}
      rules={{
        placement,
        offset,
        allowFlip,
        safeMargin,
        arrowSize,
        matchWidth: matchTriggerWidth ? matchTriggerMinWidth : null,
        inline: renderInline,
      }}
    >
      {content}
    </PopoverContent>
  ) : null;

  const handleTab = (event: KeyboardEvent) => {
    if (!open || box.current?.contains(event.target as Node)) return;
    // Without focusable content, as in a plain list, Tab closes the popover and moves on to the next field.
    if (!moveTabFocus(event, box.current) && isDismissable) close();
  };
  return (
    <>
      {/* The trigger handles its own keys; this handler only moves the focus into the content on Tab. */}
      <div
        ref={trigger}
        className={classes(styles['trigger'], mounted && renderInline && styles['raised'])}
        style={flattenStyle(triggerStyle)}
        onKeyDownCapture={handleTab}
      >
        {children}
        {renderInline ? floating : null}
      </div>
      {floating && !renderInline ? (
        <OverlayPortal layer="popover">
          {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions */}
          <div
            className={styles['layer']}
            onClick={stopPropagation}
            onMouseDown={stopPropagation}
            onKeyDown={stopPropagation}
            onKeyUp={stopPropagation}
          >
            {isDismissable ? (
              // The keyboard equivalent is Escape.
              // oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events
              <div className={styles['catcher']} onClick={close} data-testid="popover-catcher" />
            ) : null}
            {floating}
          </div>
        </OverlayPortal>
      ) : null}
    </>
  );
}
