import { useEffect, useState } from 'react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { forgetFileFocus, readFileFocus } from './file-focus';
import { DEFAULT_FILTERS } from './filters';
import type { FileLibrary } from './use-file-library';

/** Opens the file that another screen has sent the user to, once; whatever the user changes first ends the search. */
export function useFileFocus(
  { items, filters, query, page, pages, goToPage, isSettled, error }: FileLibrary,
  open: (item: FileLibraryItem) => void,
  onToast: (text: string) => void,
): void {
  const [focus, setFocus] = useState(readFileFocus);
  /** Pasted pictures all have one name: the list goes on until the right one is on it. */
  const [sought, setSought] = useState(1);
  useEffect(forgetFileFocus, []);
  const isUntouched = filters === DEFAULT_FILTERS && page === sought && query === (focus?.name ?? '');
  useEffect(() => {
    if (!focus) return;
    if (!isUntouched) return setFocus(null);
    if (!isSettled || error) return;
    const item = items.find(({ file, kb }) =>
      focus.fileId ? file?.fileId === focus.fileId : kb?.path === focus.kbPath,
    );
    if (!item && focus.name && page < pages) {
      setSought(page + 1);
      goToPage(page + 1);
      return;
    }
    setFocus(null);
    if (item) open(item);
    else onToast('没有找到这个文件');
  }, [focus, isUntouched, isSettled, error, items, page, pages, goToPage, open, onToast]);
}
