import { useEffect, useState } from 'react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { forgetFileFocus, readFileFocus } from './file-focus';
import { DEFAULT_FILTERS } from './filters';
import type { FileLibrary } from './use-file-library';

/** Opens the file that another screen has sent the user to, once; whatever the user changes first ends the search. */
export function useFileFocus(
  { items, filters, query, page, isSettled, error }: FileLibrary,
  open: (item: FileLibraryItem) => void,
  onToast: (text: string) => void,
): void {
  const [focus, setFocus] = useState(readFileFocus);
  useEffect(forgetFileFocus, []);
  const isUntouched = filters === DEFAULT_FILTERS && page === 1 && query === (focus?.name ?? '');
  useEffect(() => {
    if (!focus) return;
    if (!isUntouched) return setFocus(null);
    if (!isSettled || error) return;
    setFocus(null);
    const item = items.find(({ file, kb }) =>
      focus.fileId ? file?.fileId === focus.fileId : kb?.path === focus.kbPath,
    );
    if (item) open(item);
    else onToast('没有找到这个文件');
  }, [focus, isUntouched, isSettled, error, items, open, onToast]);
}
