import { useLoginContext } from '../login-store';
import styles from './views.module.css';

/** The error of a sign-in method without a field, shown below the buttons of these methods. */
export function OtherWaysError() {
  const text = useLoginContext((state) => (state.errorPlace === 'otherWays' ? state.errorMessage : ''));
  return text ? (
    <p className={styles.otherWaysError} role="alert">
      {text}
    </p>
  ) : null;
}
