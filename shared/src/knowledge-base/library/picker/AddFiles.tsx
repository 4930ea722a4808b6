import { useEffect, useState } from 'react';
import { getFileLibrary } from '@/conversation/library/file-library';
import type { FileLibraryItem } from '@/conversation/library/types';
import type { ApiResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { GeneralSearchInput } from '@/design/controls/field';
import { Spinner } from '@/design/controls/loading';
import { FILES_SEARCH_PLACEHOLDER } from '../../kit';
import { FileTypeIcon } from '../list/marks';
import { FILE_SELECTION_LIMIT } from '../selection';
import { aboutFile } from './ChosenFiles';
import styles from './picker.module.css';

const SEARCH_DELAY_MS = 300;
const MOST_FOUND = 12;

interface AddFilesProps {
  items: readonly FileLibraryItem[];
  limit: number;
  onAdd: (item: FileLibraryItem) => void;
}

/** Looks for further files without leaving the dialog. */
export function AddFiles({ items, limit, onAdd }: AddFilesProps) {
  const [isOpen, setOpen] = useState(false);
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
      {isOpen && !isFull ? <Search items={items} onAdd={onAdd} /> : null}
    </div>
  );
}

/** The newest files may all be such that no message can refer to them, or be chosen already: older ones follow then. */
async function referenceCandidates(q: string): Promise<ApiResult<FileLibraryItem[]>> {
  const found: FileLibraryItem[] = [];
  for (let offset = 0; ; offset += MOST_FOUND) {
    const answer = await getFileLibrary({ q, limit: MOST_FOUND, ...(offset && { offset }) });
    if (answer.error !== undefined) return answer;
    const { items } = answer.data;
    found.push(...items.filter(({ capabilities }) => capabilities?.reference));
    if (found.length > FILE_SELECTION_LIMIT || items.length < MOST_FOUND)
      return { data: found, status: answer.status };
  }
}

function Search({ items, onAdd }: Pick<AddFilesProps, 'items' | 'onAdd'>) {
  const [query, setQuery] = useState('');
  const [asked, setAsked] = useState('');
  const wanted = query.trim();
  useEffect(() => {
    const timer = setTimeout(() => setAsked(wanted), SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [wanted]);
  const { data, isLoading, failure } = useReading(['files to add', asked], () => referenceCandidates(asked));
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
        <p>文件列表暂时读取失败，可稍后重试</p>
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
              <small>{aboutFile(item)}</small>
            </span>
            <b>添加</b>
          </button>
        ))
      ) : (
        <p>{asked ? '没有匹配的可引用文件' : '没有更多可引用的文件'}</p>
      )}
    </div>
  );
}
