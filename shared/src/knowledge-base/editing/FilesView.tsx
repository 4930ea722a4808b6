/*
 * Renders just the PendingPart titled 文件管理 and leaves its props unread.
 */
import { PendingPart } from '@/agents/pending/PendingPart';
import type { FilesViewProps } from '../slots';

export const FilesView = (_: FilesViewProps) => <PendingPart title="文件管理" />;
