import type { CSSProperties, ReactNode } from 'react';
import styles from './scroll.module.css';

export const FOLDER_TAB_CURVE_SIZE = 8;

/** Adds inward curves to the bottom corners of the selected tab, which join it with the panel below. */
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
