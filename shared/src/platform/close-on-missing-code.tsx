import { Component, type ReactNode } from 'react';
import { isMissingCode } from './load-code';

/** The props by which dialogs are opened and closed. */
interface DialogProps {
  open?: boolean;
  isOpen?: boolean;
  visible?: boolean;
  onClose?: () => void;
  onOpenChange?: (open: boolean) => void;
}

interface Props {
  dialog: DialogProps;
  children: ReactNode;
}

interface State {
  wasOpen?: boolean;
  failure?: unknown;
}

const isDialogOpen = ({ open, isOpen, visible }: DialogProps) => open ?? isOpen ?? visible ?? true;

/**
 * Closes a dialog whose code cannot be loaded, for example without a connection or after a new release. The page behind
 * it is not affected, and the next press tries again.
 */
export class CloseOnMissingCode extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromError = (failure: unknown): State => ({ failure });

  static getDerivedStateFromProps({ dialog }: Props, { wasOpen, failure }: State): State {
    const isOpen = isDialogOpen(dialog);
    return { wasOpen: isOpen, failure: isOpen && !wasOpen ? undefined : failure };
  }

  override componentDidCatch(failure: unknown): void {
    const { dialog } = this.props;
    if (!isDialogOpen(dialog)) return;
    dialog.onClose?.();
    dialog.onOpenChange?.(false);
    // The global handler for missing code shows the message.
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
