import { useState } from 'react';
import { GeneralModal, type GeneralModalProps } from './GeneralModal';

interface ConfirmDialogProps extends Pick<
  GeneralModalProps,
  'title' | 'description' | 'formContent' | 'cancelText' | 'width' | 'maxWidth' | 'fromBottom'
> {
  visible?: boolean;
  confirmText: string;
  /** The button text while the action is running. */
  busyText?: string;
  /** A destructive action: the confirm button is red. */
  isDanger?: boolean;
  /** If it returns a promise, the dialog cannot be closed until the promise settles. */
  onConfirm: () => unknown;
  onClose: () => void;
}

/** Asks the user to confirm an action. The caller closes it. */
export function ConfirmDialog({
  visible = true,
  confirmText,
  busyText = confirmText,
  isDanger = false,
  onConfirm,
  onClose,
  ...modalProps
}: ConfirmDialogProps) {
  const [isBusy, setBusy] = useState(false);
  const confirm = () => {
    const result = onConfirm();
    if (!(result instanceof Promise)) return;
    setBusy(true);
    void result.finally(() => setBusy(false));
  };
  return (
    <GeneralModal
      {...modalProps}
      visible={visible}
      confirmText={isBusy ? busyText : confirmText}
      isBusy={isBusy}
      confirmButtonColor={isDanger ? 'var(--c-red-dark)' : undefined}
      onConfirm={confirm}
      onClose={onClose}
    />
  );
}
