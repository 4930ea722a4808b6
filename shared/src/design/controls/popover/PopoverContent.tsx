import { type CSSProperties, type KeyboardEvent, type ReactNode, type RefObject } from 'react';
import { useReturnFocus } from '@/design/overlay';
import { flattenStyle, type StyleProp } from '../style';
import { moveTabFocus } from './move-tab-focus';
import type { PlacingRules } from './place-content';
import styles from './popover.module.css';
import { usePlacement } from './usePlacement';

interface PopoverContentProps {
  trigger: RefObject<HTMLElement | null>;
  content: RefObject<HTMLDivElement | null>;
  open: boolean;
  rules: PlacingRules;
  arrowColor: string | null;
  style: StyleProp;
  children: ReactNode;
}

/** What floats. It stays a moment after closing, deaf to pointer and keyboard, to fade out. */
export function PopoverContent({
  trigger,
  content,
  open,
  rules,
  arrowColor,
  style,
  children,
}: PopoverContentProps) {
  usePlacement(trigger, content, open, rules);
  useReturnFocus(content, open);
  const look: CSSProperties & Record<`--${string}`, string> = {
    '--arrow-size': `${rules.arrowSize}px`,
    '--safe-margin': `${rules.safeMargin}px`,
    ...(arrowColor ? { '--arrow-color': arrowColor } : null),
  };
  return (
    // Only the tab key is looked at here; the keys of the content are its own.
    <div
      ref={content}
      className={styles['content']}
      data-open={open}
      inert={!open}
      style={look}
      onKeyDownCapture={(event: KeyboardEvent) => moveTabFocus(event, content.current)}
    >
      <div className={styles['box']} style={flattenStyle(style)}>
        {children}
      </div>
      {arrowColor ? <div className={styles['arrow']} aria-hidden /> : null}
    </div>
  );
}
