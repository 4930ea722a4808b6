import type { ComponentProps } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import styles from './bordered-button.module.css';

/** The secondary button of the sign-in screens: large, with a border, grey while disabled. */
export const BorderedButton = ({ className, ...rest }: ComponentProps<typeof GeneralPressable>) => (
  <GeneralPressable disabledOpecity={1} {...rest} className={classes(styles.button, className)} />
);
