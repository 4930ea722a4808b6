import type { ReactNode } from 'react';
import styles from './form.module.css';

interface FormProps {
  /** "取消" on the left, then the submit button (`type="submit"`). */
  buttons: ReactNode;
  /** Error text after a failed submit. */
  failure?: string | undefined;
  /** Keeps error text and buttons visible while a long form scrolls. */
  hasStickyFooter?: boolean;
  onSubmit: () => unknown;
  children: ReactNode;
}

/** A form with its buttons at the end. Enter in a single-line field submits it. */
export const Form = ({ buttons, failure, hasStickyFooter, onSubmit, children }: FormProps) => (
  <form
    className={styles.form}
    noValidate
    onSubmit={(event) => {
      event.preventDefault();
      onSubmit();
    }}
  >
    {children}
    <div className={styles.foot} data-sticky={hasStickyFooter}>
      {failure ? (
        <p className={styles.failure} role="alert">
          {failure}
        </p>
      ) : null}
      <div className={styles.buttons}>{buttons}</div>
    </div>
  </form>
);
