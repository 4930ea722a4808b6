/*
 * Props for listing files: the list receives the whole selection and the active uid, while a
 * single entry receives both already reduced to booleans.
 */
import type { FileLibraryItem } from '@/conversation/library/types';
import type { FileHandlers } from '../file-actions';

export interface FileEntriesProps {
  items: readonly FileLibraryItem[];
  selected: ReadonlySet<string>;
  /** The file in the preview. */
  activeUid: string | null;
  handlers: FileHandlers;
  onToggleSelect: (uid: string) => void;
}
export interface FileEntryProps extends Pick<FileEntriesProps, 'handlers' | 'onToggleSelect'> {
  item: FileLibraryItem;
  isSelected: boolean;
  isActive: boolean;
}
