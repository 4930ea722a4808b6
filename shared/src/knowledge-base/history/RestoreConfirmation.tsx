import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { KbModalError } from '../kit';

interface RestoreConfirmationProps {
  title: string;
  description: string;
  /** Why the last attempt failed. */
  error?: string | null;
  maxWidth: number;
  onClose: () => void;
  /** The dialog cannot be closed until the promise settles. */
  onConfirm: () => Promise<unknown>;
}

/** Asks for confirmation before an earlier version is restored. */
export function RestoreConfirmation(props: RestoreConfirmationProps) {
  const { title, description, error, maxWidth, onClose, onConfirm } = props;
  const [isRestoring, setIsRestoring] = useState(false);
  const confirm = async () => {
    setIsRestoring(true);
    await onConfirm();
    setIsRestoring(false);
  };
  return (
    <GeneralModal
      visible
      type="form"
      title={title}
      description={description}
      formContent={error ? <KbModalError text={error} /> : null}
      maxWidth={maxWidth}
      closable={!isRestoring}
      onClose={() => {
        if (!isRestoring) onClose();
      }}
      confirmText={isRestoring ? '正在恢复…' : '确认恢复'}
      confirmDisabled={isRestoring}
      onConfirm={confirm}
    />
  );
}
