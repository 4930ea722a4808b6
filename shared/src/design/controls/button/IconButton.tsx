import type { LucideIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { classes } from '../style';
import styles from './button.module.css';

export interface IconButtonProps extends ComponentProps<'button'> {
  Icon: LucideIcon;
  /** The accessible name; also the browser tooltip unless `title` or `tip` is set. */
  label: string;
  /** The tooltip text, shown by the surrounding `TipArea` instead of the browser. */
  tip?: string;
}

export const IconButton = ({ Icon, label, tip, className, ...rest }: IconButtonProps) => (
  <button
    type="button"
    aria-label={label}
    title={tip ? undefined : label}
    data-tip={tip}
    {...rest}
    className={classes(styles['button'], styles['quiet'], styles['icon'], className)}
  >
    <Icon size={16} aria-hidden />
  </button>
);
