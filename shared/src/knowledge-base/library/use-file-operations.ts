import { useState } from 'react';
import { downloadLibraryBatch, downloadLibraryFile, exportReportFile } from '@/conversation/library/download';
import { FORMAT_NAMES, type ExportFormat } from '@/conversation/library/export-markdown';
import {
  deleteLibraryFile,
  setFileFavorite,
  setFileFavorites,
  setKbFavorite,
  setKbFavorites,
} from '@/conversation/library/file-library';
import type { FileLibraryItem } from '@/conversation/library/types';
import type { FailedResult } from '@/core/http';
import { showGlobalToast } from '@/design/theme';
import { navigationContext } from '@/navigation/navigation-context';
import { canFavorite } from './file-actions';
import type { FileLibrary } from './use-file-library';
import { useBusy } from './use-busy';

/** An export blocks the client for this long at most, then continues in the background. */
const MAX_EXPORT_BLOCK_MS = 20_000;

const showSuccess = (text: string) => showGlobalToast(text, 'success');
const statusText = ({ data, status }: FailedResult) => (data === undefined ? '网络异常' : status);

const fileIdOf = ({ file }: FileLibraryItem) => (typeof file?.fileId === 'number' ? file.fileId : null);
/** Whether the batch download includes the file; the service omits others. */
const isDownloadable = (item: FileLibraryItem): boolean =>
  item.capabilities?.download !== false &&
  (item.source === 'kb' ? Boolean(item.kb?.path) : fileIdOf(item) !== null);

/** Favourites, downloads, exports and deletion of files, with their messages. */
export function useFileOperations(
  { scope, refresh, changeFiles }: Pick<FileLibrary, 'scope' | 'refresh' | 'changeFiles'>,
  showInfo: (text: string) => void,
  onDeleted: (item: FileLibraryItem) => void,
) {
  const navigationStore = navigationContext.useStoreApi();
  const { busy, runOnce } = useBusy();
  const [exportingFormat, setExporting] = useState<string | null>(null);
  const [fileToDelete, setFileToDelete] = useState<FileLibraryItem | null>(null);
  const owner = scope?.isAdminView ? (scope.ownerUserId ?? undefined) : undefined;

  return {
    busy,
    /** The format of a running export, while it blocks the client. */
    exportingFormat,
    /** The file whose deletion must be confirmed. */
    fileToDelete,
    setFileToDelete,

    toggleFavorite: (item: FileLibraryItem) =>
      void runOnce(`favorite ${item.uid}`, async () => {
        if (!canFavorite(item)) return;
        const { name, source, kb } = item;
        const isOn = !item.isFavorite;
        const response =
          source === 'kb'
            ? await setKbFavorite(kb?.path ?? '', isOn)
            : await setFileFavorite(fileIdOf(item)!, isOn);
        const actionName = isOn ? '收藏' : '取消收藏';
        if (response.error !== undefined)
          return showInfo(`${actionName}「${name}」失败（${statusText(response)}），请稍后重试`);
        changeFiles((file) => (file.uid === item.uid ? { ...file, isFavorite: isOn } : file));
        if (isOn) showSuccess(`已收藏「${name}」`);
        else showInfo(`已取消收藏「${name}」`);
        void refresh();
      }),

    favoriteAll: (items: readonly FileLibraryItem[]) =>
      void runOnce('favorite all', async () => {
        const supported = items.filter(canFavorite);
        const added = supported.filter(({ isFavorite }) => !isFavorite);
        if (!added.length) return showInfo(supported.length ? '所选文件都已收藏' : '所选文件不能收藏');
        const responses = await Promise.all([
          setFileFavorites(added.flatMap((item) => (item.source === 'kb' ? [] : (fileIdOf(item) ?? [])))),
          setKbFavorites(added.flatMap(({ source, kb }) => (source === 'kb' ? (kb?.path ?? []) : []))),
        ]);
        const failed = responses.find(({ error }) => error !== undefined) as FailedResult | undefined;
        if (failed) showInfo(`收藏失败（${statusText(failed)}），请稍后重试`);
        else {
          const addedUids = new Set(added.map(({ uid }) => uid));
          changeFiles((file) => (addedUids.has(file.uid) ? { ...file, isFavorite: true } : file));
          showSuccess(`已收藏 ${added.length} 个文件`);
        }
        // One of the two requests may have succeeded.
        void refresh();
      }),

    download(item: FileLibraryItem) {
      if (busy.has('download')) return showInfo('上一个文件还在下载，请稍候');
      void runOnce('download', async () => {
        // Null if the user has cancelled.
        const isSaved = await downloadLibraryFile(item, owner);
        if (isSaved) showSuccess(`已开始下载「${item.name}」`);
        else if (isSaved === false) showInfo(`「${item.name}」下载失败，请稍后重试`);
      });
    },

    downloadAll: (items: readonly FileLibraryItem[]) =>
      void runOnce('download all', async () => {
        const isSaved = await downloadLibraryBatch(items, owner);
        if (isSaved) showSuccess(`已开始打包下载 ${items.filter(isDownloadable).length} 个文件`);
        else if (isSaved === false) showInfo('批量下载失败，请稍后重试');
      }),

    exportAs(item: FileLibraryItem, format: ExportFormat) {
      if (busy.has('export')) return showInfo('上一份报告还在导出，请稍候');
      void runOnce('export', async () => {
        const label = FORMAT_NAMES[format];
        setExporting(label);
        const blockTimer = setTimeout(() => {
          setExporting(null);
          showInfo(`导出 ${label} 需要较长时间，完成后会告诉你`);
        }, MAX_EXPORT_BLOCK_MS);
        try {
          const outcome = await exportReportFile(item, format);
          if (outcome === 'ok') showSuccess(`已导出 ${label}`);
          else if (outcome !== 'cancelled') showInfo('当前没有可导出的内容');
        } catch (error) {
          console.error('A report could not be exported:', error);
          showInfo(`导出 ${label} 失败，请稍后再试`);
        } finally {
          clearTimeout(blockTimer);
          setExporting(null);
        }
      });
    },

    deleteFile: () =>
      void runOnce('delete', async () => {
        if (!fileToDelete) return;
        const { name } = fileToDelete;
        const response = await deleteLibraryFile(fileIdOf(fileToDelete)!);
        if (response.error !== undefined) {
          // Without a response the outcome is unknown.
          const unchangedNote = response.data === undefined ? '' : '，未做任何改动';
          showInfo(`删除「${name}」失败（${statusText(response)}）${unchangedNote}，请稍后重试`);
          return void refresh();
        }
        setFileToDelete(null);
        changeFiles((file) => (file.uid === fileToDelete.uid ? null : file));
        onDeleted(fileToDelete);
        // The sidebar's search can show the file too.
        void navigationStore.getState().refreshFiles();
        showInfo(`已删除「${name}」`);
        void refresh();
      }),
  };
}
