import { memo } from 'react';
import type { ComposerAttachment } from './attachment';
import { AttachmentFileCard, RemoveButton } from './AttachmentFileCard';
import styles from './attachments.module.css';
import { UploadVeil } from './UploadVeil';

interface Props {
  attachments: readonly ComposerAttachment[];
  onRemove: (index: number) => void;
  onRetry: (localUri: string) => void;
}

const extensionOf = ({ displayName, mime_type }: ComposerAttachment): string =>
  displayName.slice(displayName.lastIndexOf('.') + 1).toLowerCase() || (mime_type.split('/')[1] ?? '');

/** The files that go with the next message. */
export const ComposerAttachmentPreview = memo(function ComposerAttachmentPreview(props: Props) {
  const { attachments, onRemove, onRetry } = props;
  if (!attachments.length) return null;
  return (
    <ul className={styles.list} aria-label="附件">
      {attachments.map((attachment, index) => {
        const { localUri, uri, displayName, fileSize, uploadStatus, progress, kind } = attachment;
        const upload = { uploadStatus, progress, onRetry: () => onRetry(localUri) };
        // The local copy is there at once, and stays when the upload has ended.
        const picture = localUri.startsWith('blob:') ? localUri : uri;
        return (
          <li key={localUri || `${kind}-${index}`}>
            {kind === 'image' && picture ? (
              <div className={styles.image} data-status={uploadStatus} title={displayName}>
                <img src={picture} alt={displayName} />
                <UploadVeil {...upload} />
                <RemoveButton name={displayName} onRemove={() => onRemove(index)} />
              </div>
            ) : (
              <AttachmentFileCard
                {...upload}
                displayName={displayName}
                fileSize={fileSize}
                extension={extensionOf(attachment)}
                showRemove
                onRemove={() => onRemove(index)}
              />
            )}
          </li>
        );
      })}
    </ul>
  );
});
