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

/** What can be done with one file. */
export type FileDeeds = {
  open: (item: FileLibraryItem) => void;
  refer: (item: FileLibraryItem) => void;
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
  run: () => void;
}

/** Files of the knowledge base come and go with its pages. */
const canDelete = ({ source, file }: FileLibraryItem): boolean =>
  (source === 'report' || source === 'attachment') && typeof file?.fileId === 'number';

export const canFavorite = ({ source, kb, file, capabilities }: FileLibraryItem): boolean =>
  capabilities?.favorite === true && (source === 'kb' ? Boolean(kb?.path) : typeof file?.fileId === 'number');

const ACTIONS: readonly (Omit<FileAction, 'run'> & {
  isFor: (item: FileLibraryItem) => unknown;
  run: (deeds: FileDeeds, item: FileLibraryItem) => void;
})[] = [
  {
    key: 'reference',
    label: '引用到对话',
    Icon: Link,
    isFor: ({ capabilities }) => capabilities?.reference,
    run: (deeds, item) => deeds.refer(item),
  },
  {
    key: 'chat',
    label: '查看原对话',
    Icon: MessageSquare,
    isFor: ({ capabilities, chatId }) => capabilities?.openChat && chatId,
    run: (deeds, item) => deeds.openChat(item),
  },
  {
    key: 'report',
    label: '打开报告',
    Icon: BookOpen,
    isFor: ({ source }) => source === 'report',
    run: (deeds, item) => deeds.openReport(item),
  },
  {
    key: 'download',
    label: '下载',
    Icon: Download,
    isFor: ({ capabilities }) => capabilities?.download !== false,
    run: (deeds, item) => deeds.download(item),
  },
  {
    key: 'export-pdf',
    label: '导出为 PDF',
    Icon: File,
    isFor: ({ source }) => source === 'report',
    run: (deeds, item) => deeds.exportAs(item, 'pdf'),
  },
  {
    key: 'export-docx',
    label: '导出为 Word',
    Icon: FileText,
    isFor: ({ source }) => source === 'report',
    run: (deeds, item) => deeds.exportAs(item, 'docx'),
  },
  {
    key: 'delete',
    label: '删除',
    Icon: Trash2,
    isDanger: true,
    isFor: canDelete,
    run: (deeds, item) => deeds.remove(item),
  },
];

/** In the order in which they are offered, everywhere. */
export const resolveFileActions = (item: FileLibraryItem, deeds: FileDeeds): FileAction[] =>
  ACTIONS.filter(({ isFor }) => isFor(item)).map(({ isFor: _, run, ...action }) => ({
    ...action,
    run: () => run(deeds, item),
  }));
