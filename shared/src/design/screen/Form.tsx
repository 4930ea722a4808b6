import type { ReactNode } from 'react';
import styles from './form.module.css';

interface FormProps {
  /** "取消" left of the deed, which is a `Button` of `type="submit"`. */
  buttons: ReactNode;
  /** Why it could not be sent; what was typed stays. */
  failure?: string | undefined;
  /** For long forms: failure and buttons stay in view while the fields scroll. */
  keepsFoot?: boolean;
  onSubmit: () => unknown;
  children: ReactNode;
}

/** Fields below each other and the buttons at the end. Enter in a field of one line sends. */
export const Form = ({ buttons, failure, keepsFoot, onSubmit, children }: FormProps) => (
  <form
    className={styles.form}
    noValidate
    onSubmit={(event) => {
      event.preventDefault();
      onSubmit();
    }}
  >
    {children}
    <div className={styles.foot} data-kept={keepsFoot}>
      {failure ? (
        <p className={styles.failure} role="alert">
          {failure}
        </p>
      ) : null}
      <div className={styles.buttons}>{buttons}</div>
    </div>
  </form>
);
