import { Component, type ReactNode } from 'react';
import { isMissingCode } from '@/platform/load-code';
import { LoadFailure } from './LoadFailure';

interface Props {
  text: string;
  /** Identifies the content; the error is reset when it changes. */
  resetKey?: unknown;
  /** Fills a whole panel instead of one line. */
  fills?: boolean;
  /** Set on a wrapper of the notice, for example to keep the size of the content. */
  className?: string | undefined;
  children: ReactNode;
}

interface State {
  failed: boolean;
  resetKey: unknown;
}

/** Shows a notice with a retry button in place of content that fails to render. */
export class ContentErrorBoundary extends Component<Props, State> {
  override state: State = { failed: false, resetKey: this.props.resetKey };

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  static getDerivedStateFromProps({ resetKey }: Props, state: State): State | null {
    return resetKey === state.resetKey ? null : { failed: false, resetKey };
  }

  #isRetry = false;
  /** A script that is still missing after a retry was removed by an update of the client. */
  #needsReload = false;

  override componentDidCatch(error: unknown): void {
    console.error(`${this.props.text}:`, error);
    this.#needsReload = this.#isRetry && isMissingCode(error);
  }

  #retry = (): void => {
    if (this.#needsReload && navigator.onLine) return window.location.reload();
    this.#isRetry = true;
    this.setState({ failed: false });
  };

  override render(): ReactNode {
    const { text, fills = false, className, children } = this.props;
    if (!this.state.failed) return children;
    const notice = <LoadFailure fills={fills} text={text} onRetry={this.#retry} />;
    return className ? <div className={className}>{notice}</div> : notice;
  }
}
