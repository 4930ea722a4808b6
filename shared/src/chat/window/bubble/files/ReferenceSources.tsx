import { FileText } from 'lucide-react';
import { memo } from 'react';
import styles from './files.module.css';
import { referenceDisplayName, type MessageFile } from './references';

/** The library files that an answer used. */
export const ReferenceSources = memo(function ReferenceSources({ files }: { files: readonly MessageFile[] }) {
  return (
    <ul className={styles.sources} aria-label="助手引用来源">
      {files.map((file, index) => (
        // The files of a message keep their order.
        <ReferenceSourceChip key={index} name={referenceDisplayName(file)} />
      ))}
    </ul>
  );
});

const ReferenceSourceChip = ({ name }: { name: string }) => (
  <li aria-label={`助手引用来源 ${name}`}>
    <FileText size={14} strokeWidth={1.8} aria-hidden />
    <span>引用文件 · {name}</span>
  </li>
);
