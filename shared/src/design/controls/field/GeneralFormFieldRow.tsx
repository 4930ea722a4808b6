import { Children, isValidElement, type ReactNode } from 'react';
import styles from './field.module.css';

/** Minimum width of a field, in px; fields that do not fit wrap onto a new line. */
export const FIELD_COL_MIN_WIDTH = 220;

const column = { flexBasis: FIELD_COL_MIN_WIDTH, minWidth: `min(${FIELD_COL_MIN_WIDTH}px, 100%)` };

/** Places form fields side by side; empty children are skipped. */
export function GeneralFormFieldRow({ children }: { children?: ReactNode }) {
  return (
    <div className={styles['row']}>
      {Children.toArray(children).map((child, index) => (
        // By the field's own key, so that it stays mounted, with its focus, when a field before it appears.
        <div key={isValidElement(child) ? child.key : index} className={styles['column']} style={column}>
          {child}
        </div>
      ))}
    </div>
  );
}
