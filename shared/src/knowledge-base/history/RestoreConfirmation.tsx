import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { KbModalError } from '../kit';

interface RestoreConfirmationProps {
  title: string;
  description: string;
  /** Why it was refused a moment ago. */
  refusal?: string | null;
  maxWidth: number;
  onClose: () => void;
  /** The dialog cannot be left until this has ended. */
  onConfirm: () => Promise<unknown>;
}

/** The last question before something older comes back. */
export function RestoreConfirmation(props: RestoreConfirmationProps) {
  const { title, description, refusal, maxWidth, onClose, onConfirm } = props;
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
      formContent={refusal ? <KbModalError text={refusal} /> : null}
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
