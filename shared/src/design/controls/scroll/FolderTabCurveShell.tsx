import type { CSSProperties, ReactNode } from 'react';
import styles from './scroll.module.css';

export const FOLDER_TAB_CURVE_SIZE = 8;

/** Gives the selected tab inward curves at its foot, so that it flows into the panel below, in the panel's colour. */
export function FolderTabCurveShell({
  children,
  tabColor,
  curveSize = FOLDER_TAB_CURVE_SIZE,
}: {
  children?: ReactNode;
  tabColor: string;
  curveSize?: number;
}) {
  const curves: CSSProperties & Record<`--${string}`, string> = {
    '--curve': `${curveSize}px`,
    '--tab-color': tabColor,
  };
  return (
    <div className={styles['tab']} style={curves}>
      {children}
    </div>
  );
}
