import { navigation } from '@/routing/navigation';
import { CHAT_BASE_PATH } from '@/routing/paths';
import styles from './window.module.css';

/** Floats over a shared chat: the way from reading to asking. */
export const CaseBar = ({ onReuse }: { onReuse: (() => void) | undefined }) => (
  <button
    type="button"
    className={styles.caseBar}
    onClick={onReuse ?? (() => navigation.navigate(CHAT_BASE_PATH))}
  >
    {onReuse ? '做同款' : '去对话'}
  </button>
);
