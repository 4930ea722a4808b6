import { Component, type ReactNode } from 'react';
import { showGlobalToast } from '@/design/theme';
import { MISSING_CODE } from '@/platform/lazy-part';

interface Props {
  /** Whether one of the dialogs has been asked for: each time they get another try. */
  isAsked: boolean;
  /** Takes back what was asked for, so that the next press asks again. */
  onFailure: () => void;
  children: ReactNode;
}
interface State {
  isAsked: boolean;
  failed: boolean;
}

/**
 * A dialog that cannot be drawn never takes the sidebar along. Mostly its code is gone, because a newer client took the
 * place of the page's files.
 */
export class DialogsBoundary extends Component<Props, State> {
  override state: State = { isAsked: this.props.isAsked, failed: false };

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  static getDerivedStateFromProps({ isAsked }: Props, state: State): State | null {
    if (isAsked === state.isAsked) return null;
    return { isAsked, failed: state.failed && !isAsked };
  }

  override componentDidCatch(error: unknown): void {
    console.error('A dialog could not be drawn:', error);
    if (this.props.isAsked) showGlobalToast(MISSING_CODE, 'error');
    this.props.onFailure();
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children;
  }
}
