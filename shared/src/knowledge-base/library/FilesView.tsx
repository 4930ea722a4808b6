/*
 * Puts the file library together: head, filters, list, pager, batch bar, preview drawer, report
 * sheet and dialogs. `useFileLibrary` holds the data, filters and selection, and the other hooks
 * work on that one `library` object. A click in the list travels through `handlers` to the report
 * sheet, the preview or an operation. The preview and the batch bar are derived from the current
 * `items` on each render, so they follow a reload, a filter or a deletion without extra
 * bookkeeping.
 */
import { useEffect, useRef, useState } from 'react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { GuestNotice } from '@/design/screen';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useStableFunctions } from '@/platform/stable';
import { useReportSheet } from '@/reports/sheet/use-report-sheet';
import { formatAbsoluteTime } from '../kit/file-formats';
import { openKb } from '../view/navigate';
import { FileListContent } from './FileListContent';
import type { FileHandlers } from './file-actions';
import styles from './files.module.css';
import { titleOf } from './filters';
import { KbKindTabs, SourceTabs } from './head/FileTabs';
import { FileToolbar } from './head/FileToolbar';
import { SourceCards, KbFacetGrid } from './head/SourceCards';
import { Notices } from './head/Notices';
import { KbQuotaBanner } from './head/KbQuotaBanner';
import { BatchActionBar } from './list/BatchActionBar';
import { ReferenceTargetPicker } from './picker/ReferenceTargetPicker';
import { FilePreviewDrawer } from './preview/FilePreviewDrawer';
import { AnimatedReportSheet } from './AnimatedReportSheet';
import { useFileOperations } from './use-file-operations';
import { useFileFocus } from './use-file-focus';
import { useFileLibrary } from './use-file-library';
import { useReferences } from './use-references';

/**
 * The parent owns the search text and receives toasts and storage usage, because it shows them
 * outside this view.
 */
export interface FilesViewProps {
  /** The search text, shared by the top bar and the library's own toolbar. */
  query: string;
  /**
   * Handed to `useFileLibrary` together with `query`, so a change made in the library goes back to
   * the parent instead of into a second copy.
   */
  onQueryChange: (query: string) => void;
  /** A new value reloads the library. */
  searchToken: number;
  onToast: (text: string) => void;
  /**
   * Should keep its identity between renders, since it is a dependency of the effect that calls
   * it.
   */
  onUsageChange: (usage: { totalBytes?: number; limitBytes?: number } | null) => void;
}

/** Location and time of a file, if another listed file has the same name. */
function distinctionOf(
  { uid, name, location, chatName, updatedAt }: FileLibraryItem,
  all: readonly FileLibraryItem[],
) {
  // Only the files in `all`, here the current page, are compared; the uid check keeps a file from
  // matching itself. A unique name needs no addition to the dialog.
  if (!all.some((other) => other.name === name && other.uid !== uid)) return '';
  // The chat name stands in for an empty location, and empty parts drop out. A file with no
  // location from the chat 询价 gives the chat name, a dot and the time, all in full-width brackets.
  return `（${[location || chatName, formatAbsoluteTime(updatedAt)].filter(Boolean).join(' · ')}）`;
}

/** The file library: all files of the user in one list. */
export function FilesView({ query, onQueryChange, searchToken, onToast, onUsageChange }: FilesViewProps) {
  const library = useFileLibrary(query, onQueryChange);
  const { filters, items, usage, counts, facets, selection, refresh } = library;
  // The scrolling element, shared by the pager, which returns it to the top, and the preview
  // drawer, which passes wheel movement on to it.
  const scroller = useRef<HTMLDivElement>(null);
  // Holds the uid and not the item, so the drawer shows the fresh data after a reload.
  const [previewed, setPreviewed] = useState<string | null>(null);
  const { sheet, openReport, closeReport } = useReportSheet();

  useEffect(() => onUsageChange(usage), [usage, onUsageChange]);
  // Starts with the token of the first render, so mounting causes no reload through this effect.
  const lastSearchToken = useRef(searchToken);
  // Has no dependency list, so it runs after each render with the current `refresh`, and the ref
  // lets only a new token through. With 3 at mount, further renders with 3 do nothing and a change
  // to 4 reloads once. The ref is set before the call, so renders caused by the reload do not
  // start another.
  useEffect(() => {
    if (lastSearchToken.current === searchToken) return;
    lastSearchToken.current = searchToken;
    void refresh();
  });

  // Tells whether a report could be opened, so that `open` can fall back to the preview. A key of
  // blanks counts as missing, and the file id must be a number even though only the key is passed
  // on.
  const showReport = ({ file, name, chatId }: FileLibraryItem): boolean => {
    const key = file?.key?.trim();
    if (!key || typeof file?.fileId !== 'number') return false;
    // Closes the drawer first, so that it does not stay open beside the report.
    setPreviewed(null);
    openReport(key, name, chatId ?? null);
    return true;
  };
  // A report with a key and a numeric file id opens in the sheet. A report lacking either, and a
  // file from another source, opens in the preview drawer.
  const open = (item: FileLibraryItem) => {
    if (item.source !== 'report' || !showReport(item)) setPreviewed(item.uid);
  };
  // Gets the same `open` as a click, so a file opened this way also chooses between sheet and
  // drawer.
  useFileFocus(library, open, onToast);

  const operations = useFileOperations(library, onToast, ({ file }) => closeReport(file?.key ?? ''));
  const references = useReferences(library.maxReferences, onToast, library.clearSelection);
  // One set of handlers serves both the list and the preview drawer. `remove` deletes nothing by
  // itself: it stores the file, which opens the confirmation below, and only confirming calls
  // `deleteFile`.
  const handlers = useStableFunctions<FileHandlers>({
    open,
    reference: references.open,
    openReport: showReport,
    // The event carries a numeric id, hence the conversion. Without a chat id no event is sent.
    openChat: ({ chatId }) =>
      chatId && emitCrossPlatformEvent('chat:openConversation', { chatId: Number(chatId) }),
    download: operations.download,
    exportAs: operations.exportAs,
    remove: operations.setFileToDelete,
    toggleFavorite: operations.toggleFavorite,
  });

  const { onToggleSelect } = useStableFunctions({ onToggleSelect: library.toggleSelect });

  // Undefined as soon as the file leaves `items`, for example after a change of page.
  const preview = items.find(({ uid }) => uid === previewed);
  // A preview closed by a deletion or a filter must not open again when the filter is removed.
  if (previewed !== null && !preview) setPreviewed(null);
  // A selected uid that is not in `items` does not count here, so the batch bar shows and handles
  // only files of the current page, in list order.
  const selected = items.filter(({ uid }) => selection.uids.has(uid));
  // Relabels the confirm button and marks the dialog as busy while the deletion runs.
  const isDeleting = operations.busy.has('delete');
  // The banner's space is reserved while loading, so that the list does not move.
  const isQuotaKnown = usage?.totalBytes != null && usage.limitBytes != null;
  // The view matters because the grid has its own description for the unfiltered source.
  const [title, description] = titleOf(filters, library.view === 'grid');
  return (
    <div className={styles['view']}>
      <div className={styles['main']}>
        <div
          ref={scroller}
          className={styles['scroller']}
          data-testid="kb-files-scroller"
          data-bar={selected.length > 0}
        >
          <nav className={styles['crumbs']} aria-label="位置">
            <button type="button" className="sw-word" onClick={() => openKb({ view: 'overview' })}>
              企业档案
            </button>
            /
            <button
              type="button"
              className="sw-word"
              aria-current={filters.source === 'all' ? 'page' : undefined}
              onClick={() => library.setSource('all')}
            >
              文件
            </button>
            {filters.source === 'all' ? null : (
              <>
                /<span aria-current="page">{title}</span>
              </>
            )}
          </nav>
          <header>
            <h2>{title}</h2>
            <p>{description}</p>
          </header>
          {isQuotaKnown || (library.isLoading && !usage) ? (
            <KbQuotaBanner usedBytes={usage?.totalBytes} limitBytes={usage?.limitBytes} />
          ) : null}
          <SourceCards counts={counts} chosen={filters.source} onChoose={library.setSource} />
          <FileToolbar library={library} />
          <SourceTabs library={library} />
          {filters.source === 'kb' ? (
            <>
              {filters.dir ? null : (
                <KbFacetGrid facets={facets} onSelect={(dir) => library.changeFilters({ dir })} />
              )}
              <KbKindTabs library={library} />
            </>
          ) : null}
          <Notices library={library} />
          {library.isSignedOut ? (
            <GuestNotice text="登录后查看你的文件" />
          ) : (
            <FileListContent
              library={library}
              handlers={handlers}
              activeUid={previewed}
              onToggleSelect={onToggleSelect}
            />
          )}
          {items.length ? (
            <footer>
              <ProspectListPaginationBar
                page={library.page}
                totalPages={library.pages}
                totalCount={library.total}
                loading={library.isLoading}
                onPageChange={(page) => {
                  // The pager sits at the bottom of the scroller. Without the jump to the top, the
                  // reader would start the new page at its end.
                  library.goToPage(page);
                  scroller.current?.scrollTo({ top: 0 });
                }}
              />
              {library.truncated ? <em>结果过多（已截断），请用筛选缩小范围</em> : null}
              <small>网盘空间包含企业档案里的文件与报告 / 附件</small>
            </footer>
          ) : null}
        </div>
        {selected.length ? (
          <div className={styles['bar']}>
            <BatchActionBar
              items={selected}
              busy={operations.busy}
              notice={selection.limitNotice}
              onNoticeClose={library.clearLimitNotice}
              onClear={library.clearSelection}
              onDownload={() => operations.downloadAll(selected)}
              onFavorite={() => operations.favoriteAll(selected)}
              onReference={() => references.openAll(selected)}
            />
          </div>
        ) : null}
      </div>
      <AnimatedReportSheet sheet={sheet} />

      {preview ? (
        <FilePreviewDrawer
          item={preview}
          handlers={handlers}
          onClose={() => setPreviewed(null)}
          onWheel={(top) => scroller.current?.scrollBy({ top })}
        />
      ) : null}
      {references.items ? (
        <ReferenceTargetPicker
          items={references.items}
          limit={library.maxReferences}
          onAdd={references.add}
          onRemove={references.remove}
          onClose={references.close}
          onConfirm={references.confirm}
        />
      ) : null}
      <GeneralModal
        visible={operations.fileToDelete !== null}
        type="confirm"
        width={420}
        title="删除文件？"
        description={`将删除「${operations.fileToDelete?.name}」${operations.fileToDelete ? distinctionOf(operations.fileToDelete, items) : ''}，删除后不可恢复；档案文件不在此处删除。`}
        confirmText={isDeleting ? '删除中…' : '确认删除'}
        isBusy={isDeleting}
        confirmButtonColor="var(--c-red-dark)"
        confirmTextColor="#fff"
        onConfirm={operations.deleteFile}
        onClose={() => operations.setFileToDelete(null)}
      />
      <LoadingComponent
        visible={operations.exportingFormat !== null}
        displayText={`正在导出 ${operations.exportingFormat}，请稍候…`}
      />
    </div>
  );
}
