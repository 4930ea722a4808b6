import { memo, useState, type ReactNode } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { useIsPhone } from '@/design/theme';
import {
  displayNameFromStorageKey,
  extensionFromNameOrUri,
  isImageAttachment,
} from '@/design/values/attachments';
import { AttachmentFileCard } from '../../../attachments/AttachmentFileCard';
import { ImagePreviewModal } from '../preview/ImagePreviewModal';
import { publicFileUrl } from '../preview/public-file-url';
import { textOrEmpty } from '@/platform/read-value';
import styles from './files.module.css';
import { openUpload } from './open-upload';
import type { MessageFile } from './references';

/** Uploaded files of a message. Images open in a preview, other files outside the client, or they are saved. */
export const MessageFiles = memo(function MessageFiles({ files }: { files: readonly MessageFile[] }) {
  const [previewImage, setPreviewImage] = useState<string | null>(null);
  const isPhone = useIsPhone();
  return (
    <div className={styles.uploads}>
      {files.map((file, index) => {
        const key = textOrEmpty(file.key);
        const originalName = textOrEmpty(file.origin_file_name).trim();
        const extension = extensionFromNameOrUri(originalName || key) || extensionFromNameOrUri(key);
        const name = originalName || displayNameFromStorageKey(key);
        const url = publicFileUrl(key);
        const card = (
          <GeneralPressable
            key={key || index}
            className={styles.file}
            hoverType="shadow"
            accessibilityLabel={`打开文件 ${name}`}
            onPress={() => void openUpload(url, name, extension)}
          >
            <AttachmentFileCard displayName={name} extension={extension} fileSize={file.size_bytes ?? null} />
          </GeneralPressable>
        );
        return isImageAttachment(textOrEmpty(file.mime_type), extension) ? (
          <MessageImage
            key={key || index}
            url={url}
            name={name}
            // Most browsers cannot display HEIC photos; the file itself is available.
            fallback={/^hei[cf]$/i.test(extension) ? card : <div className={styles.lost}>图片加载失败</div>}
            onPreviewImage={setPreviewImage}
          />
        ) : (
          card
        );
      })}
      <ImagePreviewModal
        visible={previewImage !== null}
        imageUrl={previewImage ?? ''}
        onClose={() => setPreviewImage(null)}
        isMobile={isPhone}
      />
    </div>
  );
});

interface MessageImageProps {
  url: string;
  name: string;
  /** Shown if the image fails to load. */
  fallback: ReactNode;
  onPreviewImage: (url: string) => void;
}

function MessageImage({ url, name, fallback, onPreviewImage }: MessageImageProps) {
  const [failed, setFailed] = useState(false);
  if (failed) return fallback;
  return (
    <GeneralPressable
      className={styles.image}
      hoverType="opacity"
      accessibilityLabel={`查看图片 ${name}`}
      onPress={() => onPreviewImage(url)}
    >
      <img src={url} alt="" onError={() => setFailed(true)} />
    </GeneralPressable>
  );
}
