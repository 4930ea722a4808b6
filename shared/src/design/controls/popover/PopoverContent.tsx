import { type CSSProperties, type KeyboardEvent, type ReactNode, type RefObject } from 'react';
import { ignoreSecondClick, useReturnFocus } from '@/design/overlay';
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

/** The floating element. It stays mounted but inert while it fades out. */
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
  const variables: CSSProperties & Record<`--${string}`, string> = {
    '--arrow-size': `${rules.arrowSize}px`,
    '--safe-margin': `${rules.safeMargin}px`,
    ...(arrowColor ? { '--arrow-color': arrowColor } : null),
  };
  return (
    // Handles only Tab; the content handles all other keys and the clicks.
    <div
      ref={content}
      className={styles['content']}
      data-open={open}
      inert={!open}
      style={variables}
      onClickCapture={(event) => ignoreSecondClick(event.currentTarget)}
      onKeyDownCapture={(event: KeyboardEvent) => moveTabFocus(event, content.current)}
    >
      <div className={styles['box']} style={flattenStyle(style)}>
        {children}
      </div>
      {arrowColor ? <div className={styles['arrow']} aria-hidden /> : null}
    </div>
  );
}
