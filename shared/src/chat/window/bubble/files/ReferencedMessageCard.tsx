import { ArrowUpRight, FileText } from 'lucide-react';
import { memo } from 'react';
import { REFERENCE_SOURCE_LABEL } from '@/conversation/library/file-reference';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './files.module.css';
import { openReferencedFile } from './open-reference';
import { formatReferenceSize, referenceDisplayName, referenceSourceOf, type MessageFile } from './references';

/** A library file referenced by a question; a press opens it in the library. */
export const ReferencedMessageCard = memo(function ReferencedMessageCard({
  file,
  isPressable,
}: {
  file: MessageFile;
  isPressable: boolean;
}) {
  const name = referenceDisplayName(file);
  const size = formatReferenceSize(file.size_bytes);
  return (
    <GeneralPressable
      className={styles.reference}
      hoverEnabled={false}
      accessibilityRole={isPressable ? 'button' : 'group'}
      accessibilityLabel={isPressable ? `打开引用文件 ${name}` : `引用文件 ${name}`}
      focusable={isPressable}
      onPress={isPressable ? () => openReferencedFile(file) : undefined}
    >
      <span className={styles.icon}>
        <FileText size={20} strokeWidth={1.8} aria-hidden />
      </span>
      <span className={styles.name}>{name}</span>
      <span className={styles.source}>
        {REFERENCE_SOURCE_LABEL[referenceSourceOf(file)]}
        <FileText size={11} aria-hidden />
      </span>
      <small className={styles.size}>{size}</small>
      {isPressable ? <ArrowUpRight className={styles.arrow} size={15} aria-hidden /> : null}
    </GeneralPressable>
  );
});
