/*
 * A button that unfolds a search for more files to attach. Typed text is trimmed and, after a
 * pause, becomes part of the reading's key, which starts a new search. Files chosen already are
 * removed while rendering, so an added file leaves the results as soon as it comes back in
 * `items`, without another request.
 */
import { useEffect, useState } from 'react';
import { getFileLibrary } from '@/conversation/library/file-library';
import type { FileLibraryItem } from '@/conversation/library/types';
import type { ApiResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';
import { GeneralSearchInput } from '@/design/controls/field';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { FILES_SEARCH_PLACEHOLDER } from '../../kit';
import { FileTypeIcon } from '../list/marks';
import { fileSummary } from './ReferencedFiles';
import styles from './picker.module.css';

const SEARCH_DELAY_MS = 300;
/**
 * Doubles as the end test: a page with fewer items than this is taken as the last one.
 */
const PAGE_SIZE = 12;

interface AddFilesProps {
  items: readonly FileLibraryItem[];
  limit: number;
  onAdd: (item: FileLibraryItem) => void;
}

/** Searches further files to attach to the chat message; part of the dialog that chooses its chat. */
export function AddFiles({ items, limit, onAdd }: AddFilesProps) {
  const [isOpen, setOpen] = useState(false);
  // Reaching the limit unmounts the search but leaves `isOpen` true. Removing a file therefore
  // brings the panel back, with an empty query.
  const isFull = items.length >= limit;
  return (
    <div className={styles['add']}>
      <button
        type="button"
        disabled={isFull}
        aria-expanded={isOpen && !isFull}
        onClick={() => setOpen(!isOpen)}
      >
        {isFull ? `已选满 ${limit} 个文件` : '＋ 添加其他文件'}
      </button>
      {isOpen && !isFull ? <Search items={items} limit={limit} onAdd={onAdd} /> : null}
    </div>
  );
}

/**
 * Reads files until there are enough that can be attached: the newest ones may not be, or may be selected already.
 */
async function referenceCandidates(q: string, limit: number): Promise<ApiResult<FileLibraryItem[]>> {
  const found: FileLibraryItem[] = [];
  // Advances by whole pages and not by the number of files found, because the service counts files
  // before the filter below.
  for (let offset = 0; ; offset += PAGE_SIZE) {
    // An offset of 0 is falsy and spreads to nothing, so the first request carries no offset.
    const response = await getFileLibrary({ q, limit: PAGE_SIZE, ...(offset && { offset }) });
    // A failure on a later page discards the files found so far.
    if (response.error !== undefined) return response;
    const { items } = response.data;
    found.push(...items.filter(({ capabilities }) => capabilities?.reference));
    // Needs more than `limit` because chosen files are still among the results. With a limit of
    // 10, pages yielding 7 and 3 make 10, so a third is read. With 11 different files found and at
    // most 9 chosen while the panel shows, 2 or more remain.
    if (found.length > limit || items.length < PAGE_SIZE) return { data: found, status: response.status };
  }
}

function Search({ items, limit, onAdd }: AddFilesProps) {
  const [query, setQuery] = useState('');
  const [searchText, setSearchText] = useState('');
  const trimmedQuery = query.trim();
  useEffect(() => {
    const timer = setTimeout(() => setSearchText(trimmedQuery), SEARCH_DELAY_MS);
    // Each change of the trimmed text cancels the pending timer, so only text left alone for the
    // whole delay is searched.
    return () => clearTimeout(timer);
  }, [trimmedQuery]);
  const reading = useReading(['files to add', searchText], () => referenceCandidates(searchText, limit));
  const { isLoading, failure, retry } = reading;
  const data = loadedData(reading);
  // Undefined until data has arrived. The rendering below tests failure and loading first, so the
  // message about no files does not show in those states.
  const found = data?.filter(({ uid }) => !items.some((item) => item.uid === uid));
  return (
    <div className={styles['panel']}>
      <GeneralSearchInput
        value={query}
        onChangeText={setQuery}
        placeholder={FILES_SEARCH_PLACEHOLDER}
        // The panel has just been opened to search.
        // oxlint-disable-next-line jsx-a11y/no-autofocus
        autoFocus
      />
      {failure ? (
        <LoadFailure text="文件列表暂时读取失败，可稍后重试" onRetry={retry} />
      ) : isLoading ? (
        <p role="status">
          <Spinner />
          正在读取文件…
        </p>
      ) : found?.length ? (
        found.map((item) => (
          <button key={item.uid} type="button" className={styles['candidate']} onClick={() => onAdd(item)}>
            <FileTypeIcon item={item} size={28} />
            <span>
              <strong>{item.name}</strong>
              <small>{fileSummary(item)}</small>
            </span>
            <b>添加</b>
          </button>
        ))
      ) : (
        <p>{searchText ? '没有匹配的可引用文件' : '没有更多可引用的文件'}</p>
      )}
    </div>
  );
}
