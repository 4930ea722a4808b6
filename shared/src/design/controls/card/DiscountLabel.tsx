/*
 * Draws a tilted promotion label with a small tail in the same colour. Props with defaults become
 * inline styles: the rotation goes through toAngle, and the height comes from labelHeight only
 * while there are no children. With children the height is left to the content and an extra class
 * applies.
 */
import type { ReactNode } from 'react';
import { classes } from '../style';
import styles from './discount-label.module.css';

interface DiscountLabelProps {
  text?: string;
  left?: number | string;
  top?: number | string;
  /** An angle; a bare number counts as degrees. */
  transform?: string;
  width?: number | string;
  bg?: string;
  color?: string;
  fontSize?: number;
  fontWeight?: string;
  /** The corner that has the tail. */
  tailSide?: 'left' | 'right';
  /** Blur radius of the background behind the label, in px. */
  backdropBlur?: number;
  children?: ReactNode;
}

/**
 * '-6' becomes '-6deg'; other text, such as '-6deg' or '0.1turn', passes unchanged. The unit
 * matters because CSS ignores a rotate value that is a bare non-zero number.
 */
const toAngle = (transform: string): string =>
  /^-?\d+(?:\.\d+)?$/.test(transform.trim()) ? `${transform.trim()}deg` : transform;
/**
 * Size 16 gives round(27.2) = 27 and size 20 gives 34; smaller sizes stay at 27.
 */
const labelHeight = (fontSize: number): number => Math.max(27, Math.round(fontSize * 1.7));

/** A tilted promotion label on a card or button. */
export function DiscountLabel({
  text = '限时优惠',
  left = 0,
  top = 0,
  transform = '-6deg',
  width,
  bg = '#FC83BC',
  color = '#EEF3F7',
  fontSize = 16,
  fontWeight = '700',
  tailSide = 'left',
  backdropBlur,
  children,
}: DiscountLabelProps) {
  return (
    <div
      className={classes(styles['label'], Boolean(children) && styles['withMore'])}
      style={{
        left,
        top,
        width,
        height: children ? undefined : labelHeight(fontSize),
        background: bg,
        color,
        fontSize,
        fontWeight,
        lineHeight: `${Math.round(fontSize * 1.4)}px`,
        rotate: toAngle(transform),
        backdropFilter: backdropBlur ? `blur(${backdropBlur}px)` : undefined,
      }}
    >
      {text}
      {children}
      <svg
        className={classes(styles['tail'], tailSide === 'right' && styles['mirrored'])}
        width="15"
        height="13"
        viewBox="0 0 15 13"
        aria-hidden
      >
        <path
          fill={bg}
          d="M-8.92356e-05 12.6121C8.62627 10.4988 10.1208 3.67187 9.78984 0.52255L14.7624 -9.21488e-05C12.102 9.128 3.81224 12.2114 -8.92356e-05 12.6121Z"
        />
      </svg>
    </div>
  );
}
