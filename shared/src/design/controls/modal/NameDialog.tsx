import { useState } from 'react';
import { DialogField } from './DialogField';
import { GeneralModal, type GeneralModalProps } from './GeneralModal';
import styles from './name-dialog.module.css';
import { useStillOpen } from '@/platform/use-still-open';

interface NameDialogProps extends Pick<GeneralModalProps, 'titleCenter' | 'description' | 'width'> {
  title: string;
  /** Names the field too. */
  placeholder: string;
  confirmText: string;
  initialName?: string;
  /** True: done, and the dialog closes. A text says below the field what went wrong; after false the owner has said it. */
  onSubmit: (name: string) => Promise<boolean | string>;
  onClose: () => void;
  /** Can be closed while it saves, which goes on. */
  mayLeave?: boolean;
}

/** Asks for one name. It is there while its owner draws it; what was typed stays until it is saved. */
export function NameDialog({
  title,
  placeholder,
  initialName = '',
  onSubmit,
  onClose,
  mayLeave = false,
  ...look
}: NameDialogProps) {
  const [name, setName] = useState(initialName);
  const [isSaving, setSaving] = useState(false);
  const [failure, setFailure] = useState('');
  const isStillOpen = useStillOpen();

  const submit = async () => {
    const wanted = name.trim();
    if (isSaving || !wanted) return;
    setSaving(true);
    setFailure('');
    const outcome = await onSubmit(wanted);
    if (!isStillOpen()) return;
    setSaving(false);
    if (outcome === true) onClose();
    else setFailure(outcome || '');
  };
  return (
    <GeneralModal
      {...look}
      visible
      title={title}
      onClose={() => (isSaving && !mayLeave ? undefined : onClose())}
      confirmDisabled={isSaving || !name.trim()}
      onConfirm={submit}
      formContent={
        <>
          <DialogField
            label={placeholder}
            placeholder={placeholder}
            value={name}
            onChangeText={setName}
            onSubmit={submit}
            editable={!isSaving}
          />
          {failure ? (
            <p className={styles.failure} role="alert">
              {failure}
            </p>
          ) : null}
        </>
      }
    />
  );
}
