import { Component, type ReactNode } from 'react';
import { isMissingCode } from '@/platform/lazy-part';
import { LoadFailure } from './LoadFailure';

interface Props {
  text: string;
  /** What is drawn: another one gets its own try. */
  about?: unknown;
  /** Takes the place of a whole panel; otherwise a line. */
  fills?: boolean;
  /** Keeps the size of what is missing. */
  className?: string | undefined;
  children: ReactNode;
}

interface State {
  failed: boolean;
  about: unknown;
}

/** What cannot be drawn costs its own place, never the screen around it. */
export class ContentErrorBoundary extends Component<Props, State> {
  override state: State = { failed: false, about: this.props.about };

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  static getDerivedStateFromProps({ about }: Props, state: State): State | null {
    return about === state.about ? null : { failed: false, about };
  }

  #isSecondTry = false;
  /** Code that is missing still at the second try went when a newer client took the place of the page's files. */
  #needsReload = false;

  override componentDidCatch(error: unknown): void {
    console.error(`${this.props.text}:`, error);
    this.#needsReload = this.#isSecondTry && isMissingCode(error);
  }

  #retry = (): void => {
    if (this.#needsReload && navigator.onLine) return window.location.reload();
    this.#isSecondTry = true;
    this.setState({ failed: false });
  };

  override render(): ReactNode {
    const { text, fills = false, className, children } = this.props;
    if (!this.state.failed) return children;
    const notice = <LoadFailure fills={fills} text={text} onRetry={this.#retry} />;
    return className ? <div className={className}>{notice}</div> : notice;
  }
}
