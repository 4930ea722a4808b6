import type { ReactNode } from 'react';
import { KbButton } from '../kit';
import styles from './selected-files.module.css';
import type { KbUploadHandle } from './types';

interface DropZoneProps extends Pick<KbUploadHandle, 'dragging' | 'onDropZoneRef'> {
  locked: boolean;
  children: ReactNode;
}
/** An area that accepts dropped files and folders. */
export const DropZone = ({ dragging, onDropZoneRef, locked, children }: DropZoneProps) => (
  <div
    ref={onDropZoneRef}
    className={styles.zone}
    data-dragging={dragging || undefined}
    data-locked={locked || undefined}
  >
    {children}
  </div>
);

/** A drop zone for dialogs, with buttons to select files or a folder. */
export const PickFiles = ({
  upload,
  locked,
  hint,
  onPick,
}: {
  upload: KbUploadHandle<unknown>;
  locked: boolean;
  hint: string | null;
  onPick: (folder: boolean) => void;
}) => (
  <DropZone {...upload} locked={locked}>
    <div>
      <KbButton
        label={upload.state.accepted.length ? '重新选择' : '选择文件'}
        small
        disabled={locked}
        onPress={() => onPick(false)}
      />
      <KbButton label="选择文件夹" small disabled={locked} onPress={() => onPick(true)} />
    </div>
    {hint ? <small>{hint}</small> : null}
  </DropZone>
);
