import { LoadingComponent } from '@/design/controls/loading';
import styles from './window.module.css';

/** Shown only where loading takes long enough to be noticed. */
export const LoadingMessages = () => (
  <div className={styles.loading}>
    <LoadingComponent isModal={false} displayText="加载消息中..." />
  </div>
);

export const FailedMessages = ({ onRetry }: { onRetry?: (() => void) | undefined }) => (
  <div className={styles.failed} role="alert">
    <p>加载消息失败</p>
    {onRetry ? (
      <button type="button" onClick={onRetry}>
        重试
      </button>
    ) : null}
  </div>
);
