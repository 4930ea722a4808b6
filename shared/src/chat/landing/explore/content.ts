import type { ApiResult } from '@/core/http';
import { getContent, filterObjects } from '../get-content';
import { mapExploreItemsToContentGrid, mapExploreTagsToTabs } from './read-items';
import type { ExploreGridEntry, ExploreItem, ExploreTab, ExploreTag } from './records';

/** A tab whose content failed to load is missing. */
type TabContents = Partial<Record<string, ExploreGridEntry[]>>;

const fetchExploreTags = () => getContent('/content/explore/tags', 'Failed to fetch explore tags');
const fetchExploreItemsByTag = (tag: string) =>
  getContent('/content/explore/items', 'Failed to fetch explore items', { tag });

async function fetchEmptyChatTabs(): Promise<ApiResult<ExploreTab[]>> {
  const answer = await fetchExploreTags();
  if (answer.error !== undefined) return answer;
  return { ...answer, data: mapExploreTagsToTabs(filterObjects<ExploreTag>(answer.data)) };
}

export async function fetchEmptyChatTabContent(tab: string): Promise<ApiResult<ExploreGridEntry[]>> {
  const answer = await fetchExploreItemsByTag(tab);
  if (answer.error !== undefined) return answer;
  return { ...answer, data: mapExploreItemsToContentGrid(filterObjects<ExploreItem>(answer.data)) };
}

/** Loads all tabs in advance. Tabs that failed are left out. */
async function fetchAllEmptyChatTabContents(tabs: readonly ExploreTab[]): Promise<TabContents> {
  const contents: TabContents = {};
  await Promise.all(
    tabs.map(async ({ id }) => {
      const answer = await fetchEmptyChatTabContent(id);
      if (answer.error === undefined) contents[id] = answer.data;
      else console.error('[fetchAllEmptyChatTabContents] Tab prefetch failed:', answer.error);
    }),
  );
  return contents;
}

interface EmptyChatContent {
  tabs: ExploreTab[];
  contents: TabContents;
}
export async function fetchEmptyChatContent(): Promise<ApiResult<EmptyChatContent>> {
  const answer = await fetchEmptyChatTabs();
  if (answer.error !== undefined) {
    console.error('[useEmptyChatContent] Failed to load tab content:', answer.error);
    return answer;
  }
  const tabs = answer.data;
  return { ...answer, data: { tabs, contents: await fetchAllEmptyChatTabContents(tabs) } };
}
