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

/** What came with a mail; a press saves it. */
export function Attachments({ mailId, attachments }: AttachmentsProps) {
  const [busy, setBusy] = useState<number | null>(null);
  const save = async (index: number) => {
    setBusy(index);
    const answer = await downloadEmailAttachmentNew(mailId, index, attachments[index]?.filename);
    if (answer.error !== undefined) {
      console.error('Failed to download attachment:', answer.error);
      Toast.show({ type: 'error', text1: '下载失败', text2: '无法下载附件，请稍后重试' });
    } else {
      const { data, contentType, filename: named } = answer.data;
      const filename = toSafeFileName(named || attachments[index]?.filename, `attachment_${index}`);
      // Where it cannot be saved, the user has been told already.
      if (await saveFileFromArrayBuffer({ arrayBuffer: data, mimeType: contentType, filename }))
        Toast.show({ type: 'success', text1: '下载成功', text2: filename });
    }
    setBusy(null);
  };
  return (
    <section className={styles.attachments}>
      <h3>附件({attachments.length})</h3>
      <ul>
        {attachments.map((attachment, index) => {
          const kind = kindOf(attachment);
          const Icon = ICONS[kind];
          // A sign that turns the reading direction could show an "…fdp.exe" as "…exe.pdf".
          const name = toSafeFileName(attachment.filename, '未命名附件');
          return (
            // Two may have the same name; their order is that of the mail.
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
