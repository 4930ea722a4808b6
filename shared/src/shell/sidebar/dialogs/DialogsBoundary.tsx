import { Component, type ReactNode } from 'react';
import { showGlobalToast } from '@/design/theme';
import { MISSING_CODE } from '@/platform/lazy-part';

interface Props {
  /** Whether a dialog was requested. Each new request resets an earlier error. */
  isRequested: boolean;
  /** Closes all dialogs, so that the next press can request one again. */
  onFailure: () => void;
  children: ReactNode;
}
interface State {
  isRequested: boolean;
  failed: boolean;
}

/**
 * Keeps the sidebar working when a dialog fails to render. The usual cause is missing code after a newer client
 * has replaced the page's files.
 */
export class DialogsBoundary extends Component<Props, State> {
  override state: State = { isRequested: this.props.isRequested, failed: false };

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  static getDerivedStateFromProps({ isRequested }: Props, state: State): State | null {
    if (isRequested === state.isRequested) return null;
    return { isRequested, failed: state.failed && !isRequested };
  }

  override componentDidCatch(error: unknown): void {
    console.error('A dialog failed to render:', error);
    if (this.props.isRequested) showGlobalToast(MISSING_CODE, 'error');
    this.props.onFailure();
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children;
  }
}
