import type { ReactNode } from 'react';
import { flattenStyle, type StyleProp } from '../style';
import styles from './phone.module.css';

/** A blurred background for elements above scrolling content. */
export function BlurViewWrapper({
  children,
  style,
}: {
  children?: ReactNode;
  /** `tint` and `intensity` have an effect only in native phone clients. */
  tint?: 'light' | 'dark';
  intensity?: number;
  style?: StyleProp;
}) {
  return (
    <div className={styles['blur']} style={flattenStyle(style)}>
      {children}
    </div>
  );
}
