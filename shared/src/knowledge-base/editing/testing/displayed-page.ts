import { AccountQueryCache } from '@/core/reading/account-query-cache';
import { ReadObserver } from '@/core/reading/engine';
import type { World } from '../../../../../service/core/world';
import { fileText, filesOf } from '../../../../../service/knowledge-base/files';
import {
  getKnowledgeBaseFileVersions,
  getKnowledgeBasePage,
  restoreKnowledgeBaseFileVersion,
} from '../../api/client';
import type { KbPage } from '../../api/records';

/** Opens a page as a window displays it, and checks that it never shows an older text after a newer one. */
export function openDisplayedPage(world: World, userId: string, path: string) {
  /** All texts that the page has had at the service, in order. */
  const texts: string[] = [];
  /** The index of the displayed text; -1 once an older one was shown after a newer one. */
  let displayed = 0;

  function recordText(): void {
    const file = filesOf(world, userId).find((other) => other.path === path);
    const text = file ? fileText(file) : '';
    if (text !== texts.at(-1)) texts.push(text);
  }

  const page = new ReadObserver<KbPage>(new AccountQueryCache(), {
    key: ['page'],
    read: () => getKnowledgeBasePage(path),
    isEnabled: true,
    freshForMs: 0,
    keepPreviousData: false,
    discardOnClose: false,
  });
  page.subscribe(() => {
    const { markdown, content } = page.snapshot().response?.data ?? {};
    const text = content ?? markdown;
    recordText();
    if (typeof text === 'string' && displayed >= 0) displayed = texts.indexOf(text, displayed);
  });

  return {
    /** To be called before each request, since the service may have changed the page since the last one. */
    recordText,
    reload: () => page.refetch(),
    async restoreOlderVersion(): Promise<void> {
      const listed = await getKnowledgeBaseFileVersions(path);
      const older = listed.success && listed.data.versions.find(({ current }) => !current);
      if (older) await restoreKnowledgeBaseFileVersion(path, older.id);
      await page.refetch();
    },
    hasGoneBack: () => displayed < 0,
  };
}
