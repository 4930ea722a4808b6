import { File, FileImage, FileText, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { toSafeFileName } from '@/conversation/library/safe-file-name';
import { Spinner } from '@/design/controls/loading';
import { saveFileFromArrayBuffer } from '@/platform/files';
import { Toast } from '@/platform/toast';
import { downloadEmailAttachmentNew } from './api';
import { kindOf, sizeLabel, typeLabel, type AttachmentKind } from './attachment';
import styles from './detail.module.css';
import type { EmailAttachment } from './types';

const ICONS: Record<AttachmentKind, LucideIcon> = {
  picture: FileImage,
  text: FileText,
  pdf: FileText,
  other: File,
};

interface AttachmentsProps {
  mailId: number | string;
  attachments: readonly EmailAttachment[];
}

/** The attachments of a mail; a press downloads one. */
export function Attachments({ mailId, attachments }: AttachmentsProps) {
  const [busy, setBusy] = useState<number | null>(null);
  const save = async (index: number) => {
    setBusy(index);
    const response = await downloadEmailAttachmentNew(mailId, index, attachments[index]?.filename);
    if (response.error !== undefined) {
      console.error('Failed to download attachment:', response.error);
      Toast.show({ type: 'error', text1: '下载失败', text2: '无法下载附件，请稍后重试' });
    } else {
      const { data, contentType, filename: serverName } = response.data;
      const filename = toSafeFileName(serverName || attachments[index]?.filename, `attachment_${index}`);
      // If saving fails, the user has already seen the error.
      if (await saveFileFromArrayBuffer({ arrayBuffer: data, mimeType: contentType, filename }))
        Toast.show({ type: 'success', text1: '下载成功', text2: filename });
    }
    setBusy(null);
  };
  return (
    <section className={styles.attachments}>
      <h3>附件({attachments.length})</h3>
      <ul className={styles.files}>
        {attachments.map((attachment, index) => {
          const kind = kindOf(attachment);
          const Icon = ICONS[kind];
          // A character that reverses the text direction could show "…fdp.exe" as "…exe.pdf".
          const name = toSafeFileName(attachment.filename, '未命名附件');
          return (
            // Names are not unique, but the order never changes.
            <li key={index}>
              <button type="button" title={name} disabled={busy === index} onClick={() => void save(index)}>
                <i data-kind={kind}>
                  {busy === index ? <Spinner size={18} /> : <Icon size={20} aria-hidden />}
                </i>
                <span>
                  <b>{name}</b>
                  <small>
                    {[typeLabel(attachment.filename), sizeLabel(attachment.size)].filter(Boolean).join(' · ')}
                  </small>
                </span>
              </button>
            </li>
          );
        })}
      </ul>
    </section>
  );
}
