import { useState } from 'react';
import { DialogField } from './DialogField';
import { GeneralModal, type GeneralModalProps } from './GeneralModal';
import styles from './name-dialog.module.css';
import { useIsMounted } from '@/platform/use-is-mounted';

interface NameDialogProps extends Pick<GeneralModalProps, 'titleCenter' | 'description' | 'width'> {
  title: string;
  /** Also the accessible name of the field. */
  placeholder: string;
  confirmText: string;
  initialName?: string;
  /**
   * Resolves to true to close the dialog, to an error text to show, or to false if the caller already showed the error.
   */
  onSubmit: (name: string) => Promise<boolean | string>;
  onClose: () => void;
  /** Allows closing while saving; the request continues. */
  canCloseWhileSaving?: boolean;
}

/** Asks for a name. The typed text stays after a failed submit. */
export function NameDialog({
  title,
  placeholder,
  initialName = '',
  onSubmit,
  onClose,
  canCloseWhileSaving = false,
  ...modalProps
}: NameDialogProps) {
  const [name, setName] = useState(initialName);
  const [isSaving, setSaving] = useState(false);
  const [failure, setFailure] = useState('');
  const isStillOpen = useIsMounted();

  const submit = async () => {
    const trimmedName = name.trim();
    if (isSaving || !trimmedName) return;
    setSaving(true);
    setFailure('');
    const outcome = await onSubmit(trimmedName);
    if (!isStillOpen()) return;
    setSaving(false);
    if (outcome === true) onClose();
    else setFailure(outcome || '');
  };
  return (
    <GeneralModal
      {...modalProps}
      visible
      title={title}
      onClose={onClose}
      isBusy={isSaving && !canCloseWhileSaving}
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
