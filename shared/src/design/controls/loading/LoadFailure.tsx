import { CircleAlert } from 'lucide-react';
import { Button } from '../button';
import { classes } from '../style';
import styles from './content-notice.module.css';

interface LoadFailureProps {
  text: string;
  onRetry?: (() => unknown) | undefined;
  /** Fills the place of the content; otherwise one line above the previously loaded content. */
  fills?: boolean;
  className?: string | undefined;
}

/** Shows a loading error with a retry button. */
export const LoadFailure = ({ text, onRetry, fills = false, className }: LoadFailureProps) => (
  <div className={classes(fills ? styles['whole'] : styles['line'], className)} role="alert">
    <CircleAlert size={fills ? 28 : 16} strokeWidth={fills ? 1.4 : 1.8} aria-hidden />
    <p>{text}</p>
    {onRetry ? (
      <Button size="small" onClick={() => void onRetry()}>
        重试
      </Button>
    ) : null}
  </div>
);
