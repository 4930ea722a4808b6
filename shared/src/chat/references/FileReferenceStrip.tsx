import { FileText, X } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { REFERENCE_SOURCE_LABEL as SOURCE_LABEL, referenceUid } from '@/conversation/library/file-reference';
import type { FileReference } from '@/conversation/types';
import { formatFileSize } from '@/design/values/file-size';
import styles from './reference-strip.module.css';

/** Library files referenced by the next message. */
export function FileReferenceStrip({
  files,
  onRemove,
}: {
  files: readonly FileReference[];
  onRemove: (index: number) => void;
}) {
  if (!files.length) return null;
  return (
    <ul className={styles.strip} aria-label="引用文件区">
      {files.map((file, index) => (
        <li key={referenceUid(file)}>
          <ReferencedFileCard file={file} onRemove={() => onRemove(index)} />
        </li>
      ))}
    </ul>
  );
}

function ReferencedFileCard({
  file: { source, origin_file_name: name, size_bytes },
  onRemove,
}: {
  file: FileReference;
  onRemove: () => void;
}) {
  return (
    <div className={styles.card}>
      <span className={styles.icon}>
        <FileText size={20} strokeWidth={1.7} aria-hidden />
      </span>
      <span className={styles.words}>
        <span className={styles.title}>引用文件</span>
        <span className={styles.name}>{name}</span>
      </span>
      <span className={styles.source}>
        <FileText size={12} aria-hidden />
        {SOURCE_LABEL[source] ?? source}
      </span>
      <span className={styles.size}>{formatFileSize(size_bytes || null, 'GB')}</span>
      <GeneralPressable
        className={styles.remove}
        accessibilityLabel={`移除引用文件 ${name}`}
        onPress={() => onRemove()}
      >
        <X size={16} aria-hidden />
      </GeneralPressable>
    </div>
  );
}
