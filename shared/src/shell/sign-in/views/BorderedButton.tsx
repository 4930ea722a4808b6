import type { ComponentProps } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import styles from './bordered-button.module.css';

/** The second thing to do on a sign-in screen: large, with a border; grey while it cannot be pressed. */
export const BorderedButton = ({ className, ...rest }: ComponentProps<typeof GeneralPressable>) => (
  <GeneralPressable disabledOpecity={1} {...rest} className={classes(styles.button, className)} />
);
