import { Children, type ReactNode } from 'react';
import styles from './field.module.css';

/** A field is never narrower than this; fields that do not fit beside each other go onto new lines. */
export const FIELD_COL_MIN_WIDTH = 220;

const column = { flexBasis: FIELD_COL_MIN_WIDTH, minWidth: `min(${FIELD_COL_MIN_WIDTH}px, 100%)` };

/** Lays form fields side by side; empty children take no place. */
export function GeneralFormFieldRow({ children }: { children?: ReactNode }) {
  return (
    <div className={styles['row']}>
      {Children.toArray(children).map((child, index) => (
        <div key={index} className={styles['column']} style={column}>
          {child}
        </div>
      ))}
    </div>
  );
}
