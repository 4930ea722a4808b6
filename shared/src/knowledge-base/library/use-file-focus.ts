import { useEffect, useState } from 'react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { clearFileFocus, readFileFocus } from './file-focus';
import { DEFAULT_FILTERS } from './filters';
import type { FileLibrary } from './use-file-library';

/**
 * Opens the file that another screen has linked to, once. Any change of the list by the user ends the search for it.
 */
export function useFileFocus(
  { items, filters, query, page, pages, goToPage, isSettled, error }: FileLibrary,
  open: (item: FileLibraryItem) => void,
  onToast: (text: string) => void,
): void {
  const [focus, setFocus] = useState(readFileFocus);
  /** The page being searched. Many files can have the same name ("image.png"), so further pages are searched. */
  const [searchedPage, setSearchedPage] = useState(1);
  useEffect(clearFileFocus, []);
  const isUntouched = filters === DEFAULT_FILTERS && page === searchedPage && query === (focus?.name ?? '');
  useEffect(() => {
    if (!focus) return;
    if (!isUntouched) return setFocus(null);
    if (!isSettled || error) return;
    const item = items.find(({ file, kb }) =>
      focus.fileId ? file?.fileId === focus.fileId : kb?.path === focus.kbPath,
    );
    if (!item && focus.name && page < pages) {
      setSearchedPage(page + 1);
      goToPage(page + 1);
      return;
    }
    setFocus(null);
    if (item) open(item);
    else onToast('没有找到这个文件');
  }, [focus, isUntouched, isSettled, error, items, page, pages, goToPage, open, onToast]);
}
