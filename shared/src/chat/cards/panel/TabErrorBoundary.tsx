import { Component, type ReactNode } from 'react';
import { LoadFailure } from '@/design/controls/loading';

/** A tab that cannot be drawn costs its own content, never the panel or the chat. */
export class TabErrorBoundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError(): { failed: boolean } {
    return { failed: true };
  }

  override componentDidCatch(error: unknown): void {
    console.error('Panel tab could not be drawn:', error);
  }

  override render(): ReactNode {
    if (!this.state.failed) return this.props.children;
    return <LoadFailure fills text="这里的内容无法显示" onRetry={() => this.setState({ failed: false })} />;
  }
}
