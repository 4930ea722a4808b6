import { Component, type ReactNode } from 'react';
import type { ChatMessage } from '@/conversation/types';
import styles from './MessageBubble.module.css';
import { textOrEmpty } from '@/platform/read-value';

interface Props {
  message: ChatMessage;
  children: ReactNode;
}
interface State {
  message: ChatMessage | null;
  failed: boolean;
}

/** Shows the plain text of a message that fails to render, so that the rest of the window keeps working. */
export class MessageErrorBoundary extends Component<Props, State> {
  override state: State = { message: null, failed: false };

  /** Tries again when the message changes. */
  static getDerivedStateFromProps({ message }: Props, state: State): State | null {
    return message === state.message ? null : { message, failed: false };
  }

  static getDerivedStateFromError(): Partial<State> {
    return { failed: true };
  }

  override componentDidCatch(error: unknown): void {
    console.error('Message could not be drawn:', this.props.message.id, error);
  }

  override render(): ReactNode {
    if (!this.state.failed) return this.props.children;
    return (
      <div className={styles.broken}>
        <p>这条消息无法完整显示</p>
        {textOrEmpty(this.props.message.message)}
      </div>
    );
  }
}
