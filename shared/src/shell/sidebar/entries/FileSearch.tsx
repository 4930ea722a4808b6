import { Suspense, useDeferredValue } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import { SearchField } from '../SearchField';
import { useSidebar } from '../sidebar-store';

const FoundFiles = lazyPart(async () => (await import('./FoundFiles')).FoundFiles);

/** Finds a file of the chats by its name or its chat's, and leads there. The page beside it searches all others. */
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
