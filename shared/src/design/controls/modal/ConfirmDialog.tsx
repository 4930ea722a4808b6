import { useState } from 'react';
import { GeneralModal, type GeneralModalProps } from './GeneralModal';

interface ConfirmDialogProps extends Pick<
  GeneralModalProps,
  'title' | 'description' | 'cancelText' | 'width' | 'maxWidth' | 'fromBottom'
> {
  /** Without it the dialog is there while its owner draws it. */
  visible?: boolean;
  confirmText: string;
  /** What the button says while it is being done. */
  busyText?: string;
  /** It takes something away. */
  isDanger?: boolean;
  /** Where it gives a promise, the dialog waits for that and cannot be left before. */
  onConfirm: () => unknown;
  onClose: () => void;
}

/** Asks for a yes. When it closes, its owner decides. */
export function ConfirmDialog({
  visible = true,
  confirmText,
  busyText = confirmText,
  isDanger = false,
  onConfirm,
  onClose,
  ...look
}: ConfirmDialogProps) {
  const [isBusy, setBusy] = useState(false);
  const confirm = () => {
    const work = onConfirm();
    if (!(work instanceof Promise)) return;
    setBusy(true);
    void work.finally(() => setBusy(false));
  };
  return (
    <GeneralModal
      {...look}
      visible={visible}
      type="confirm"
      confirmText={isBusy ? busyText : confirmText}
      confirmDisabled={isBusy}
      confirmButtonColor={isDanger ? 'var(--c-red-dark)' : undefined}
      closable={!isBusy}
      onConfirm={confirm}
      onClose={() => (isBusy ? undefined : onClose())}
    />
  );
}
