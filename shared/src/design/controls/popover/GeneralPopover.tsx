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
  /** Called with false when a press outside or Escape asks to close. */
  onOpenChange: (open: boolean) => void;
  /** The trigger. It opens the pop-over itself, through the owner. */
  children: ReactNode;
  content: ReactNode;
  placement?: PopoverPlacement | undefined;
  offset?: number;
  allowFlip?: boolean;
  /** Shows nothing; what is open goes at once. */
  disabled?: boolean;
  /** Distance kept from the window's edges. */
  safeMargin?: number;
  contentStyle?: StyleProp;
  showArrow?: boolean;
  arrowColor?: string;
  arrowSize?: number;
  dismissOnOutsidePress?: boolean;
  /** Draws inside the trigger's box instead of over the window; then only the owner closes it. */
  renderInline?: boolean;
  matchTriggerWidth?: boolean;
  matchTriggerMinWidth?: number;
  triggerStyle?: StyleProp;
}

// React hands events of a portal on to the trigger's parents: a press in a card's menu would press the card.
const keep = (event: SyntheticEvent) => event.stopPropagation();

/** Content that floats beside its trigger. The owner holds the open state and is asked to change it. */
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
  const dismissable = open && dismissOnOutsidePress && !renderInline;
  const close = () => onOpenChange(false);
  useOverlay({ open: dismissable, kind: 'list', onEscape: close });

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

  const leaveTrigger = (event: KeyboardEvent) => {
    if (!open || box.current?.contains(event.target as Node)) return;
    // Nothing to reach in there, as in a plain list: the tab key goes on to the next field.
    if (!moveTabFocus(event, box.current) && dismissable) close();
  };
  return (
    <>
      {/* The trigger has its own keys; this leads the tab key into the content. */}
      <div
        ref={trigger}
        className={classes(styles['trigger'], mounted && renderInline && styles['raised'])}
        style={flattenStyle(triggerStyle)}
        onKeyDownCapture={leaveTrigger}
      >
        {children}
        {renderInline ? floating : null}
      </div>
      {floating && !renderInline ? (
        <OverlayPortal layer="popover">
          {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions */}
          <div className={styles['layer']} onClick={keep} onMouseDown={keep} onKeyDown={keep} onKeyUp={keep}>
            {dismissable ? (
              // Escape does the same for the keyboard.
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
