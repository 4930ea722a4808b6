import { X } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
import { formatAttachmentSize, getAttachmentFileIcon } from '@/design/values/attachments';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './attachments.module.css';
import { UploadOverlay, type UploadOverlayProps } from './UploadOverlay';

interface AttachmentFileCardProps extends UploadOverlayProps {
  displayName: string;
  fileSize: number | null;
  extension: string;
  showRemove?: boolean;
  onRemove?: () => void;
  /** Shows the whole name while the pointer is over the card. */
  showNameTooltip?: boolean;
}

export const RemoveButton = ({ name, onRemove }: { name: string; onRemove: (() => void) | undefined }) => (
  <GeneralPressable
    className={styles.remove}
    accessibilityLabel={`移除附件 ${name}`}
    onPress={() => onRemove?.()}
  >
    <X size={12} strokeWidth={2.5} aria-hidden />
  </GeneralPressable>
);

/** Card of an attached file that is not an image. */
export function AttachmentFileCard(props: AttachmentFileCardProps) {
  const {
    displayName,
    fileSize,
    extension,
    uploadStatus,
    showRemove = false,
    showNameTooltip = true,
  } = props;
  const card = (
    <div className={styles.file} data-status={uploadStatus}>
      <img src={getLocalImageSource(getAttachmentFileIcon(extension)).uri} alt="" width={36} height={36} />
      <span className={styles.words}>
        <span className={styles.name}>{displayName}</span>
        <small className={styles.about}>
          {[extension.toUpperCase() || 'FILE', formatAttachmentSize(fileSize)].filter(Boolean).join(' ')}
        </small>
      </span>
      <UploadOverlay {...props} />
      {showRemove ? <RemoveButton name={displayName} onRemove={props.onRemove} /> : null}
    </div>
  );
  return showNameTooltip && displayName ? (
    <Tooltip content={displayName} delay={200} maxWidth={360}>
      {card}
    </Tooltip>
  ) : (
    card
  );
}
