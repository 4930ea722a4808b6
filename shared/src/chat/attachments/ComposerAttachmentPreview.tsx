import { memo, useState } from 'react';
import type { ComposerAttachment } from './attachment';
import { AttachmentFileCard, RemoveButton } from './AttachmentFileCard';
import styles from './attachments.module.css';
import { UploadOverlay } from './UploadOverlay';

interface Props {
  attachments: readonly ComposerAttachment[];
  onRemove: (index: number) => void;
  onRetry: (localUri: string) => void;
}

const extensionOf = ({ displayName, mime_type }: ComposerAttachment): string =>
  displayName.slice(displayName.lastIndexOf('.') + 1).toLowerCase() || (mime_type.split('/')[1] ?? '');

/** Attachments of the next message. */
export const ComposerAttachmentPreview = memo(function ComposerAttachmentPreview(props: Props) {
  const { attachments, onRemove, onRetry } = props;
  if (!attachments.length) return null;
  return (
    <ul className={styles.list} aria-label="附件">
      {attachments.map((attachment, index) => (
        <li key={attachment.localUri}>
          <Entry
            attachment={attachment}
            onRemove={() => onRemove(index)}
            onRetry={() => onRetry(attachment.localUri)}
          />
        </li>
      ))}
    </ul>
  );
});

interface EntryProps {
  attachment: ComposerAttachment;
  onRemove: () => void;
  onRetry: () => void;
}

function Entry({ attachment, onRemove, onRetry }: EntryProps) {
  const { localUri, uri, displayName, fileSize, uploadStatus, progress, kind } = attachment;
  const upload = { uploadStatus, progress, onRetry };
  // Most browsers cannot display HEIC photos.
  const [isDrawable, setIsDrawable] = useState(true);
  // The local copy needs no download, also after the upload has ended.
  const picture = localUri.startsWith('blob:') ? localUri : uri;
  return kind === 'image' && picture && isDrawable ? (
    <div className={styles.image} data-status={uploadStatus} title={displayName}>
      <img src={picture} alt={displayName} onError={() => setIsDrawable(false)} />
      <UploadOverlay {...upload} />
      <RemoveButton name={displayName} onRemove={onRemove} />
    </div>
  ) : (
    <AttachmentFileCard
      {...upload}
      displayName={displayName}
      fileSize={fileSize}
      extension={extensionOf(attachment)}
      showRemove
      onRemove={onRemove}
    />
  );
}
