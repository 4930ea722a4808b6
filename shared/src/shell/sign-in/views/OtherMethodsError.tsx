import { useLoginContext } from '../login-store';
import styles from './views.module.css';

/** The error of a sign-in method without a field, shown below the buttons of these methods. */
export function OtherMethodsError() {
  const text = useLoginContext((state) => (state.errorPlace === 'otherMethods' ? state.errorMessage : ''));
  return text ? (
    <p className={styles.otherMethodsError} role="alert">
      {text}
    </p>
  ) : null;
}
