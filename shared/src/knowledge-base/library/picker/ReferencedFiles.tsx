import { X } from 'lucide-react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { IconButton } from '@/design/controls/button';
import { fileLocationLabel, fileMetaLine } from '../../kit/file-formats';
import { FileSourceBadge, FileTypeIcon } from '../list/marks';
import styles from './picker.module.css';

/** Type, size and location of a file in one line. */
export const fileSummary = (item: FileLibraryItem): string =>
  `${fileMetaLine(item)} · ${fileLocationLabel(item)}`;

interface ReferencedFilesProps {
  items: readonly FileLibraryItem[];
  limit: number;
  onRemove: (uid: string) => void;
}
/** The files that will be attached to a chat message. The first row also shows their number. */
export const ReferencedFiles = ({ items, limit, onRemove }: ReferencedFilesProps) => (
  <ul className={styles['chosen']} aria-label="要引用的文件">
    {items.map((item, index) => (
      <li key={item.uid}>
        <FileTypeIcon item={item} size={40} />
        <div>
          <strong title={item.name}>{item.name}</strong>
          <small>{fileSummary(item)}</small>
          <FileSourceBadge source={item.source} compact />
        </div>
        {index === 0 ? <span>{`已选择 ${items.length} / ${limit}`}</span> : null}
        <IconButton Icon={X} label={`移除 ${item.name}`} title="移除" onClick={() => onRemove(item.uid)} />
      </li>
    ))}
  </ul>
);
