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

/** Most reports are ready by then. A long one, or a dead line, must not keep the whole client from its user. */
const EXPORT_BLOCKS_MS = 20_000;

const succeed = (text: string) => showGlobalToast(text, 'success');
const statusOf = ({ data, status }: FailedResult) => (data === undefined ? '网络异常' : status);

const fileIdOf = ({ file }: FileLibraryItem) => (typeof file?.fileId === 'number' ? file.fileId : null);
/** What the download takes along: the service leaves out the rest. */
const isDownloadable = (item: FileLibraryItem): boolean =>
  item.capabilities?.download !== false &&
  (item.source === 'kb' ? Boolean(item.kb?.path) : fileIdOf(item) !== null);

/** Stars, downloads, exports and deletions, with their notices. */
export function useFileDeeds(
  { scope, refresh, changeFiles }: Pick<FileLibrary, 'scope' | 'refresh' | 'changeFiles'>,
  onToast: (text: string) => void,
  onDeleted: (item: FileLibraryItem) => void,
) {
  const shell = navigationContext.useStoreApi();
  const { busy, once } = useBusy();
  const [exporting, setExporting] = useState<string | null>(null);
  const [doomed, setDoomed] = useState<FileLibraryItem | null>(null);

  return {
    busy,
    /** The format that a report is being turned into, as long as everything waits for it. */
    exporting,
    /** Waits for a yes before it is deleted. */
    doomed,
    askToDelete: setDoomed,

    toggleFavorite: (item: FileLibraryItem) =>
      void once(`star ${item.uid}`, async () => {
        if (!canFavorite(item)) return;
        const { name, source, kb } = item;
        const isOn = !item.isFavorite;
        const answer =
          source === 'kb'
            ? await setKbFavorite(kb?.path ?? '', isOn)
            : await setFileFavorite(fileIdOf(item)!, isOn);
        const deed = isOn ? '收藏' : '取消收藏';
        if (answer.error !== undefined)
          return onToast(`${deed}「${name}」失败（${statusOf(answer)}），请稍后重试`);
        changeFiles((one) => (one.uid === item.uid ? { ...one, isFavorite: isOn } : one));
        if (isOn) succeed(`已收藏「${name}」`);
        else onToast(`已取消收藏「${name}」`);
        await refresh();
      }),

    favoriteAll: (items: readonly FileLibraryItem[]) =>
      void once('star all', async () => {
        const able = items.filter(canFavorite);
        const fresh = able.filter(({ isFavorite }) => !isFavorite);
        if (!fresh.length) return onToast(able.length ? '所选文件都已收藏' : '所选文件不能收藏');
        const answers = await Promise.all([
          setFileFavorites(fresh.flatMap((item) => (item.source === 'kb' ? [] : (fileIdOf(item) ?? [])))),
          setKbFavorites(fresh.flatMap(({ source, kb }) => (source === 'kb' ? (kb?.path ?? []) : []))),
        ]);
        const failed = answers.find(({ error }) => error !== undefined) as FailedResult | undefined;
        if (failed) onToast(`收藏失败（${statusOf(failed)}），请稍后重试`);
        else {
          const starred = new Set(fresh.map(({ uid }) => uid));
          changeFiles((one) => (starred.has(one.uid) ? { ...one, isFavorite: true } : one));
          succeed(`已收藏 ${fresh.length} 个文件`);
        }
        // One of the two kinds may have got its stars.
        await refresh();
      }),

    download: (item: FileLibraryItem) =>
      void once('download', async () => {
        const isSaved = await downloadLibraryFile(item);
        if (isSaved) succeed(`已开始下载「${item.name}」`);
        else if (isSaved === false) onToast(`「${item.name}」下载失败，请稍后重试`);
      }),

    downloadAll: (items: readonly FileLibraryItem[]) =>
      void once('download all', async () => {
        const owner = scope?.isAdminView ? (scope.ownerUserId ?? undefined) : undefined;
        const isSaved = await downloadLibraryBatch(items, owner);
        if (isSaved) succeed(`已开始打包下载 ${items.filter(isDownloadable).length} 个文件`);
        else if (isSaved === false) onToast('批量下载失败，请稍后重试');
      }),

    exportAs(item: FileLibraryItem, format: ExportFormat) {
      if (busy.has('export')) return onToast('上一份报告还在导出，请稍候');
      void once('export', async () => {
        const label = FORMAT_NAMES[format];
        setExporting(label);
        const patience = setTimeout(() => {
          setExporting(null);
          onToast(`导出 ${label} 需要较长时间，完成后会告诉你`);
        }, EXPORT_BLOCKS_MS);
        try {
          const outcome = await exportReportFile(item, format);
          if (outcome === 'ok') succeed(`已导出 ${label}`);
          else if (outcome !== 'called off') onToast('当前没有可导出的内容');
        } catch (failure) {
          console.error('A report could not be exported:', failure);
          onToast(`导出 ${label} 失败，请稍后再试`);
        } finally {
          clearTimeout(patience);
          setExporting(null);
        }
      });
    },

    deleteDoomed: () =>
      void once('delete', async () => {
        if (!doomed) return;
        const { name } = doomed;
        const answer = await deleteLibraryFile(fileIdOf(doomed)!);
        if (answer.error !== undefined) {
          // Without an answer nobody knows.
          const unchanged = answer.data === undefined ? '' : '，未做任何改动';
          onToast(`删除「${name}」失败（${statusOf(answer)}）${unchanged}，请稍后重试`);
          return refresh();
        }
        setDoomed(null);
        changeFiles((one) => (one.uid === doomed.uid ? null : one));
        onDeleted(doomed);
        // The sidebar's search may show it beside the page.
        void shell.getState().refreshFiles();
        onToast(`已删除「${name}」`);
        await refresh();
      }),
  };
}
