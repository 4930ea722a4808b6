import { ConfirmDialog } from '@/design/controls/modal';
import { KbModalError } from '../kit';

interface RestoreConfirmationProps {
  title: string;
  description: string;
  /** Why the last attempt failed. */
  error?: string | null;
  maxWidth: number;
  onClose: () => void;
  onConfirm: () => Promise<unknown>;
}

/** Asks for confirmation before an earlier version is restored. */
export const RestoreConfirmation = ({ error, ...props }: RestoreConfirmationProps) => (
  <ConfirmDialog
    {...props}
    formContent={error ? <KbModalError text={error} /> : null}
    confirmText="确认恢复"
    busyText="正在恢复…"
  />
);
