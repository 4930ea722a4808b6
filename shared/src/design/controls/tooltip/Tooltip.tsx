import { useRef, type PointerEvent, type ReactNode } from 'react';
import { OverlayPortal } from '@/design/overlay';
import type { PopoverPlacement } from '../popover';
import { Bubble } from './Bubble';
import styles from './tooltip.module.css';
import { useTooltipTimer } from './useTooltipTimer';

export interface TooltipProps {
  /** Empty: no tooltip, only the trigger. */
  content: ReactNode;
  /** The trigger: one element. Its layout stays as it is. */
  children: ReactNode;
  placement?: PopoverPlacement;
  /** Milliseconds the pointer rests on the trigger before the tooltip shows. */
  delay?: number;
  maxWidth?: number;
}

/** A few words about what the pointer rests on or the keyboard has reached. Works on disabled controls as well. */
export function Tooltip({ content, children, placement = 'top', delay = 300, maxWidth = 280 }: TooltipProps) {
  const wrapper = useRef<HTMLSpanElement>(null);
  const { open, show, hide } = useTooltipTimer(delay);
  // React also reports what happens in a menu that the trigger has opened elsewhere in the page.
  const isInside = (target: EventTarget | null) => wrapper.current?.contains(target as Node | null) ?? false;
  return (
    <>
      {/* The trigger keeps its own role and keys. */}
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
          {/* The wrapper has no box of its own to measure. */}
          <Bubble
            find={() => wrapper.current?.firstElementChild as HTMLElement | null}
            placement={placement}
            maxWidth={maxWidth}
          >
            {content}
          </Bubble>
        </OverlayPortal>
      ) : null}
    </>
  );
}
