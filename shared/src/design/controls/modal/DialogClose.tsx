import { X } from 'lucide-react';
import { IconButton, type IconButtonProps } from '../button';
import { classes } from '../style';
import styles from './modal.module.css';

/** The close button of `GeneralModal`, also for dialogs with a custom header. */
export const DialogClose = ({
  label = '关闭弹窗',
  className,
  ...rest
}: Omit<IconButtonProps, 'Icon' | 'label'> & { label?: string }) => (
  <IconButton {...rest} Icon={X} label={label} className={classes(styles['close'], className)} />
);
