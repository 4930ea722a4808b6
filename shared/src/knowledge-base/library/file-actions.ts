/*
 * Defines what a user can do with a single file and under which conditions. A fixed table pairs
 * each action with a test on the file and a call into `FileHandlers`; resolving a file filters
 * that table and binds the calls to the file. The table knows nothing of how an action is carried
 * out, which is left to whoever supplies the handlers.
 */
import {
  BookOpen,
  Download,
  File,
  FileText,
  Link,
  MessageSquare,
  Trash2,
  type LucideIcon,
} from 'lucide-react';
import type { ExportFormat } from '@/conversation/library/export-markdown';
import type { FileLibraryItem } from '@/conversation/library/types';

/** The functions that act on a file. */
export type FileHandlers = {
  open: (item: FileLibraryItem) => void;
  reference: (item: FileLibraryItem) => void;
  openChat: (item: FileLibraryItem) => void;
  openReport: (item: FileLibraryItem) => void;
  download: (item: FileLibraryItem) => void;
  exportAs: (item: FileLibraryItem, format: ExportFormat) => void;
  remove: (item: FileLibraryItem) => void;
  toggleFavorite: (item: FileLibraryItem) => void;
};
type FileActionKey = 'reference' | 'chat' | 'report' | 'download' | 'export-pdf' | 'export-docx' | 'delete';
export interface FileAction {
  key: FileActionKey;
  label: string;
  Icon: LucideIcon;
  isDanger?: boolean;
  /**
   * Already bound to its file and handlers, so a menu calls it without arguments.
   */
  run: () => void;
}

/** The library never deletes files of the knowledge base. */
const canDelete = ({ source, file }: FileLibraryItem): boolean =>
  (source === 'report' || source === 'attachment') && typeof file?.fileId === 'number';

/**
 * Needs the capability to be exactly true and something to identify the file by: a path for the
 * knowledge base, a numeric id for other sources. A knowledge base file without a path is refused
 * even if the capability is set.
 */
export const canFavorite = ({ source, kb, file, capabilities }: FileLibraryItem): boolean =>
  capabilities?.favorite === true && (source === 'kb' ? Boolean(kb?.path) : typeof file?.fileId === 'number');

/**
 * The order here is the display order. `run` still takes handlers and item, in contrast to the
 * finished `FileAction`.
 */
const ACTIONS: readonly (Omit<FileAction, 'run'> & {
  /**
   * Returns unknown because only the truthiness counts; the chat action, for one, can return the
   * chat id itself.
   */
  isAvailable: (item: FileLibraryItem) => unknown;
  run: (handlers: FileHandlers, item: FileLibraryItem) => void;
})[] = [
  {
    key: 'reference',
    label: '引用到对话',
    Icon: Link,
    // A missing capability hides this action, while for the download below it does not.
    isAvailable: ({ capabilities }) => capabilities?.reference,
    run: (handlers, item) => handlers.reference(item),
  },
  {
    key: 'chat',
    label: '查看原对话',
    Icon: MessageSquare,
    isAvailable: ({ capabilities, chatId }) => capabilities?.openChat && chatId,
    run: (handlers, item) => handlers.openChat(item),
  },
  {
    key: 'report',
    label: '打开报告',
    Icon: BookOpen,
    isAvailable: ({ source }) => source === 'report',
    run: (handlers, item) => handlers.openReport(item),
  },
  {
    key: 'download',
    label: '下载',
    Icon: Download,
    // Only an explicit false hides the download; missing capabilities leave it available.
    isAvailable: ({ capabilities }) => capabilities?.download !== false,
    run: (handlers, item) => handlers.download(item),
  },
  {
    key: 'export-pdf',
    label: '导出为 PDF',
    Icon: File,
    isAvailable: ({ source }) => source === 'report',
    run: (handlers, item) => handlers.exportAs(item, 'pdf'),
  },
  {
    key: 'export-docx',
    label: '导出为 Word',
    Icon: FileText,
    isAvailable: ({ source }) => source === 'report',
    run: (handlers, item) => handlers.exportAs(item, 'docx'),
  },
  {
    key: 'delete',
    label: '删除',
    Icon: Trash2,
    isDanger: true,
    isAvailable: canDelete,
    run: (handlers, item) => handlers.remove(item),
  },
];

/** The actions available for a file, in display order. */
export const resolveFileActions = (item: FileLibraryItem, handlers: FileHandlers): FileAction[] =>
  ACTIONS.filter(({ isAvailable }) => isAvailable(item)).map(({ isAvailable: _, run, ...action }) => ({
    ...action,
    // Binds the item and handlers given now. `isAvailable` is taken out beforehand, so it does not
    // end up in the result.
    run: () => run(handlers, item),
  }));
