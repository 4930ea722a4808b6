import { useLoginContext } from '../login-store';
import styles from './views.module.css';

/** What went wrong on a way in that has no field; stands below the buttons of those ways. */
export function OtherWaysError() {
  const text = useLoginContext((state) => (state.errorPlace === 'otherWays' ? state.errorMessage : ''));
  return text ? (
    <p className={styles.otherWaysError} role="alert">
      {text}
    </p>
  ) : null;
}
