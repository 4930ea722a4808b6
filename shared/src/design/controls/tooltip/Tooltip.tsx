import { useCallback, useRef, type PointerEvent, type ReactNode } from 'react';
import { OverlayPortal } from '@/design/overlay';
import type { PopoverPlacement } from '../popover';
import { Bubble } from './Bubble';
import styles from './tooltip.module.css';
import { useTooltipTimer } from './useTooltipTimer';

interface TooltipProps {
  /** No tooltip is shown while this is empty. */
  content: ReactNode;
  /** The trigger, a single element. Its layout is not affected. */
  children: ReactNode;
  placement?: PopoverPlacement;
  /** Hover delay in ms. */
  delay?: number;
  maxWidth?: number;
}

/** A tooltip, shown on hover and keyboard focus. Works on disabled controls as well. */
export function Tooltip({ content, children, placement = 'top', delay = 300, maxWidth = 280 }: TooltipProps) {
  const wrapper = useRef<HTMLSpanElement>(null);
  // The wrapper has no box to measure, but its child has.
  const findTrigger = useCallback(() => wrapper.current?.firstElementChild as HTMLElement | null, []);
  const { open, show, hide } = useTooltipTimer(delay);
  // React events also bubble from a menu that the trigger opened in a portal.
  const isInside = (target: EventTarget | null) => wrapper.current?.contains(target as Node | null) ?? false;
  return (
    <>
      {/* The trigger has the role and handles keys. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions */}
      <span
        ref={wrapper}
        className={styles['trigger']}
        onPointerOver={(event: PointerEvent) => {
          if (event.pointerType !== 'touch' && isInside(event.target)) show();
        }}
        onPointerOut={(event: PointerEvent) => {
          if (!isInside(event.relatedTarget)) hide();
        }}
        onFocus={(event) => {
          if (isInside(event.target) && event.target.matches(':focus-visible')) show();
        }}
        onPointerDown={hide}
        onBlur={hide}
        onKeyDown={hide}
      >
        {children}
      </span>
      {open && content ? (
        <OverlayPortal layer="tooltip">
          <Bubble findTrigger={findTrigger} placement={placement} maxWidth={maxWidth}>
            {content}
          </Bubble>
        </OverlayPortal>
      ) : null}
    </>
  );
}
