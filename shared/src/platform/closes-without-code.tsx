import { Component, type ReactNode } from 'react';
import { isMissingCode } from './lazy-part';

/** How the client's dialogs are told that they are open, and tell that they close. */
interface Dialog {
  open?: boolean;
  isOpen?: boolean;
  visible?: boolean;
  onClose?: () => void;
  onOpenChange?: (open: boolean) => void;
}

interface Props {
  dialog: Dialog;
  children: ReactNode;
}

interface State {
  wasOpen?: boolean;
  failure?: unknown;
}

const isOpen = ({ open, isOpen: isShown, visible }: Dialog) => open ?? isShown ?? visible ?? true;

/**
 * A dialog whose code cannot be fetched, without a connection or after a new release, closes again: the page behind it
 * stays, and the next press tries again.
 */
export class ClosesWithoutCode extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromError = (failure: unknown): State => ({ failure });

  static getDerivedStateFromProps({ dialog }: Props, { wasOpen, failure }: State): State {
    const opens = isOpen(dialog);
    return { wasOpen: opens, failure: opens && !wasOpen ? undefined : failure };
  }

  override componentDidCatch(failure: unknown): void {
    const { dialog } = this.props;
    if (!isOpen(dialog)) return;
    dialog.onClose?.();
    dialog.onOpenChange?.(false);
    // Told as with any press whose code is missing.
    void Promise.reject(failure);
  }

  override render(): ReactNode {
    const { dialog, children } = this.props;
    const { failure } = this.state;
    if (!failure) return children;
    if (isMissingCode(failure) && (dialog.onClose ?? dialog.onOpenChange)) return null;
    throw failure;
  }
}
