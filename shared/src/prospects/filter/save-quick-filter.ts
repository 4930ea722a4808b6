import type { StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import { showGlobalToast } from '@/design/theme';
import { keepTag } from '../store/change-tags';
import type { CustomerContextValue } from '../store/store';
import { createQuickFilterTag, updateQuickFilterTag } from '../data/calls/tags';
import { frontendFilterCriteriaToApi } from './criteria';
import type { ProspectAdvancedFilter } from './model';
import { hasStoredConditions } from './stored';

interface QuickFilter {
  /** Without one: a new filter. */
  id?: number;
  name: string;
  sort_order: number;
  filter: ProspectAdvancedFilter;
}

/** Saves a filter among the tags and says how it went; false: nothing was saved. */
export async function saveQuickFilter(
  { id, name, sort_order, filter }: QuickFilter,
  store: StoreApi<CustomerContextValue>,
): Promise<boolean> {
  if (!hasStoredConditions(filter)) {
    showGlobalToast('请至少选择一个筛选条件');
    return false;
  }
  const draft = { name, sort_order, filter_criteria: frontendFilterCriteriaToApi(filter) };
  const answer = await (id === undefined ? createQuickFilterTag(draft) : updateQuickFilterTag(id, draft));
  if (answer.error !== undefined) {
    const { message, silent } = toUserMessage(answer, { fallback: '保存失败，请稍后重试' });
    if (!silent) showGlobalToast(message);
    return false;
  }
  await keepTag(store, answer.data);
  showGlobalToast(id === undefined ? '快捷筛选标签已保存' : '快捷筛选标签已更新');
  return true;
}
