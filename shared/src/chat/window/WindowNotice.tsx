import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import styles from './window.module.css';

/** Comes in softly, so that a chat that is nearly there does not flicker. */
export const LoadingMessages = () => (
  <div className={styles.loading}>
    <LoadingComponent isModal={false} displayText="加载消息中..." />
  </div>
);

export const FailedMessages = ({ onRetry }: { onRetry?: (() => void) | undefined }) => (
  <LoadFailure fills text="加载消息失败" onRetry={onRetry} />
);
