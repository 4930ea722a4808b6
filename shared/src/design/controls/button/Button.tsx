import type { ComponentProps, ComponentType } from 'react';
import { classes } from '../style';
import styles from './button.module.css';

export interface ButtonProps extends ComponentProps<'button'> {
  /** `primary`: filled, one for each view; `plain`: with a border; `quiet`: text only, for toolbars. */
  tone?: 'primary' | 'plain' | 'quiet';
  size?: 'small' | 'medium';
  Icon?: ComponentType<{ size: number; color: string; 'aria-hidden': true }>;
  /** Removes the padding of a quiet button at the left or right end of a row, so that its text aligns with the row. */
  'data-flush-left'?: boolean | undefined;
  'data-flush-right'?: boolean | undefined;
}

export const Button = ({
  tone = 'plain',
  size = 'medium',
  Icon,
  className,
  children,
  ...rest
}: ButtonProps) => (
  <button
    type="button"
    {...rest}
    className={classes(styles['button'], styles[tone], styles[size], className)}
  >
    {Icon ? <Icon size={15} color="currentColor" aria-hidden /> : null}
    {children}
  </button>
);
