import { Component, type ReactNode } from 'react';
import styles from './app.module.css';
import { reloadAfterRelease } from './missing-code';

interface Props {
  /** The error is reset when the route changes. */
  route: string;
  children?: ReactNode;
}
interface State {
  route: string;
  failed: boolean;
}

/** Replaces a crashed screen with an error. The title bar is outside of it, so the window can still be closed. */
export class ScreenErrorBoundary extends Component<Props, State> {
  override state: State = { route: this.props.route, failed: false };

  static getDerivedStateFromProps({ route }: Props, state: State): State | null {
    return route === state.route ? null : { route, failed: false };
  }

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  override componentDidCatch(failure: unknown): void {
    reloadAfterRelease(failure).catch(() => undefined);
  }

  override render(): ReactNode {
    if (!this.state.failed) return this.props.children;
    return (
      <div className={styles.centre} role="alert">
        <p>
          页面出现问题，无法继续显示
          <button type="button" className={styles.reload} onClick={() => window.location.reload()}>
            重新加载
          </button>
        </p>
      </div>
    );
  }
}
