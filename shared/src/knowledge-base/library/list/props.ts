import type { FileLibraryItem } from '@/conversation/library/types';
import type { FileDeeds } from '../file-actions';

export interface FileEntriesProps {
  items: readonly FileLibraryItem[];
  selected: ReadonlySet<string>;
  /** The entry that is shown beside the list. */
  active: string | null;
  deeds: FileDeeds;
  onToggle: (uid: string) => void;
}
export interface FileEntryProps extends Pick<FileEntriesProps, 'deeds' | 'onToggle'> {
  item: FileLibraryItem;
  isSelected: boolean;
  isActive: boolean;
}
