import type { FileLibraryItem } from '@/conversation/library/types';
import type { FileDeeds } from '../file-actions';

export interface FileEntriesProps {
  items: readonly FileLibraryItem[];
  selected: ReadonlySet<string>;
  /** The entry that is shown beside the list. */
  activeUid: string | null;
  deeds: FileDeeds;
  onToggleSelect: (uid: string) => void;
}
export interface FileEntryProps extends Pick<FileEntriesProps, 'deeds' | 'onToggleSelect'> {
  item: FileLibraryItem;
  isSelected: boolean;
  isActive: boolean;
}
