import { Suspense, useDeferredValue } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import { SearchField } from '../SearchField';
import { useSidebar } from '../sidebar-store';

const FoundFiles = lazyPart(async () => (await import('./FoundFiles')).FoundFiles);

/** Searches the files of all chats by file or chat name. Other files have their own search on the page. */
export function FileSearch() {
  const search = useDeferredValue(useSidebar((state) => state.search));
  return (
    <>
      <SearchField placeholder="搜索文件..." />
      {search ? (
        <Suspense fallback={null}>
          <FoundFiles search={search} />
        </Suspense>
      ) : null}
    </>
  );
}
