import { Component, type ReactNode } from 'react';
import { isMissingCode } from '@/platform/load-code';
import styles from './app.module.css';
import { reloadAfterRelease } from './missing-code';

interface Props {
  /** The error is reset when the route changes. */
  route: string;
  children?: ReactNode;
}
interface State {
  route: string;
  failure?: { reason: unknown } | undefined;
}

const Action = ({ text, onClick }: { text: string; onClick: () => void }) => (
  <button type="button" className={styles.reload} onClick={onClick}>
    {text}
  </button>
);

/** Replaces a crashed screen with an error. The title bar is outside of it, so the window can still be closed. */
export class ScreenErrorBoundary extends Component<Props, State> {
  override state: State = { route: this.props.route };

  static getDerivedStateFromProps({ route }: Props, state: State): State | null {
    return route === state.route ? null : { route, failure: undefined };
  }

  static getDerivedStateFromError(reason: unknown): Partial<State> {
    return { failure: { reason } };
  }

  override componentDidCatch(failure: unknown): void {
    reloadAfterRelease(failure).catch(() => undefined);
  }

  /** Renders the screen again, which loads missing code again. */
  #retry = (): void => this.setState({ failure: undefined });

  override render(): ReactNode {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    return (
      <div className={styles.centre} role="alert">
        <p>
          {isMissingCode(failure.reason) ? '页面没有加载成功，请检查网络' : '页面出现问题，无法继续显示'}
          <Action text="重试" onClick={this.#retry} />
          <Action text="重新加载" onClick={() => window.location.reload()} />
        </p>
      </div>
    );
  }
}
