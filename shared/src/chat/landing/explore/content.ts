import type { ApiResult } from '@/core/http';
import { getContent, filterObjects } from '../get-content';
import { mapExploreItemsToContentGrid, mapExploreTagsToTabs } from './read-items';
import type { ExploreGridEntry, ExploreItem, ExploreTab, ExploreTag } from './records';

// Loads what an empty chat shows below the composer ("explore" at the service): tabs with cases, banners and links.

/** The grid of each tab. A tab whose content failed to load is missing. */
type TabContents = Partial<Record<string, ExploreGridEntry[]>>;

const fetchExploreTags = () => getContent('/content/explore/tags', 'Failed to fetch explore tags');
const fetchExploreItemsByTag = (tag: string) =>
  getContent('/content/explore/items', 'Failed to fetch explore items', { tag });

async function fetchEmptyChatTabs(): Promise<ApiResult<ExploreTab[]>> {
  const response = await fetchExploreTags();
  if (response.error !== undefined) return response;
  return { ...response, data: mapExploreTagsToTabs(filterObjects<ExploreTag>(response.data)) };
}

export async function fetchEmptyChatTabContent(tab: string): Promise<ApiResult<ExploreGridEntry[]>> {
  const response = await fetchExploreItemsByTag(tab);
  if (response.error !== undefined) return response;
  return { ...response, data: mapExploreItemsToContentGrid(filterObjects<ExploreItem>(response.data)) };
}

/** Loads all tabs in advance. Tabs that failed are left out. */
async function fetchAllEmptyChatTabContents(tabs: readonly ExploreTab[]): Promise<TabContents> {
  const contents: TabContents = {};
  await Promise.all(
    tabs.map(async ({ id }) => {
      const response = await fetchEmptyChatTabContent(id);
      if (response.error === undefined) contents[id] = response.data;
      else console.error('[fetchAllEmptyChatTabContents] Tab prefetch failed:', response.error);
    }),
  );
  return contents;
}

interface EmptyChatContent {
  tabs: ExploreTab[];
  contents: TabContents;
}
export async function fetchEmptyChatContent(): Promise<ApiResult<EmptyChatContent>> {
  const response = await fetchEmptyChatTabs();
  if (response.error !== undefined) {
    console.error('[useEmptyChatContent] Failed to load tab content:', response.error);
    return response;
  }
  const tabs = response.data;
  return { ...response, data: { tabs, contents: await fetchAllEmptyChatTabContents(tabs) } };
}
