import { CircleAlert } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../button';
import { classes } from '../style';
import styles from './content-notice.module.css';
import { Spinner } from './Spinner';

interface LoadFailureProps {
  text: string;
  /** While a returned promise is pending, the notice shows that it loads. */
  onRetry?: (() => unknown) | undefined;
  /** Fills the place of the content; otherwise one line above the previously loaded content. */
  fills?: boolean;
  className?: string | undefined;
}

/** Shows a loading error with a retry button. */
export function LoadFailure({ text, onRetry, fills = false, className }: LoadFailureProps) {
  const [isRetrying, setRetrying] = useState(false);
  const size = fills ? 28 : 16;
  async function retry() {
    setRetrying(true);
    try {
      await onRetry?.();
    } finally {
      setRetrying(false);
    }
  }
  return (
    <div className={classes(fills ? styles['whole'] : styles['line'], className)} role="alert">
      {isRetrying ? (
        <Spinner size={size} />
      ) : (
        <CircleAlert size={size} strokeWidth={fills ? 1.4 : 1.8} aria-hidden />
      )}
      <p>{text}</p>
      {onRetry ? (
        <Button size="small" aria-busy={isRetrying || undefined} onClick={() => void retry()}>
          重试
        </Button>
      ) : null}
    </div>
  );
}
