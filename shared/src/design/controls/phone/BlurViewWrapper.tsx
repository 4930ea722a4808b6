import type { ReactNode } from 'react';
import { flattenStyle, type StyleProp } from '../style';
import styles from './phone.module.css';

/** A frosted background for what lies over scrolling content. */
export function BlurViewWrapper({
  children,
  style,
}: {
  children?: ReactNode;
  /** `tint` and `intensity` speak to phones only. */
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
