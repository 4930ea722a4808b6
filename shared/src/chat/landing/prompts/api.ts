import { readBody, type ApiResult } from '@/core/http';
import { textOrEmpty } from '@/platform/read-value';
import { getContent, filterObjects } from '../get-content';

export interface QuickPromptItem {
  id: number | string;
  title: string;
  /** "LINK" opens a web page; other types fill the composer. */
  item_type: string;
  link_url?: string | null;
  prompt_text?: string | null;
  type_ext?: string | null;
  is_highlighted?: boolean;
  slot_order?: number;
}

const NO_CONFIG = 'Failed to fetch quick prompt config';

export const fetchQuickPromptConfig = async (): Promise<ApiResult<{ quick_prompt_enabled?: boolean }>> =>
  readBody(await getContent('/content/config', NO_CONFIG), (data) => data || undefined, NO_CONFIG);

/** Each request returns the next batch. */
export async function fetchQuickPromptItems(): Promise<ApiResult<QuickPromptItem[]>> {
  const response = await getContent('/content/quick-prompt/items', 'Failed to fetch quick prompt items');
  if (response.error !== undefined) return response;
  const items = filterObjects<QuickPromptItem>(response.data).filter(
    ({ title }) => typeof title === 'string',
  );
  return {
    ...response,
    data: items.toSorted((one, other) => (one.slot_order ?? 0) - (other.slot_order ?? 0)),
  };
}

/** Returns the text for the composer. */
export const getPromptText = ({ prompt_text, title }: QuickPromptItem): string =>
  textOrEmpty(prompt_text).trim() || title.trim();
