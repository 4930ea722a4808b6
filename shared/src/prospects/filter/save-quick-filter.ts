import type { StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import { showGlobalToast } from '@/design/theme';
import { createQuickFilterTag, getProspectTags, updateQuickFilterTag } from '../data/calls/tags';
import type { ProspectFilterCriteria, ProspectTag } from '../data/tag';
import { nextSortOrder } from '../rules/next-sort-order';
import { upsertTag } from '../store/change-tags';
import type { CustomerContextValue } from '../store/store';
import { apiFilterCriteriaToFrontend, frontendFilterCriteriaToApi } from './criteria';
import { sameValues, type ProspectAdvancedFilter } from './model';

type Store = StoreApi<CustomerContextValue>;
/** The editable parts of a saved filter. */
interface QuickFilter {
  name: string;
  filter: ProspectAdvancedFilter;
}

function showFailure(response: ApiResult): false {
  const { message, silent } = toUserMessage(response, { fallback: '保存失败，请稍后重试' });
  if (!silent) showGlobalToast(message);
  return false;
}

/** Updates the store's tags and shows the result. Returns false if nothing was saved. */
async function finishSaving(
  store: Store,
  response: ApiResult<ProspectTag>,
  successText: string,
): Promise<boolean> {
  if (response.error !== undefined) return showFailure(response);
  await upsertTag(store, response.data);
  showGlobalToast(successText);
  return true;
}

/** A filter without conditions is never saved, since it would match every company. */
const hasNoConditions = (criteria: ProspectFilterCriteria): boolean => !Object.keys(criteria).length;
function askForCondition(): false {
  showGlobalToast('请至少选择一个筛选条件');
  return false;
}

/** Saves a new filter among the tags. Returns false if nothing was saved. */
export async function createQuickFilter({ name, filter }: QuickFilter, store: Store): Promise<boolean> {
  const filter_criteria = frontendFilterCriteriaToApi(filter);
  if (hasNoConditions(filter_criteria)) return askForCondition();
  const sort_order = nextSortOrder(store.getState().tags);
  return finishSaving(
    store,
    await createQuickFilterTag({ name, sort_order, filter_criteria }),
    '快捷筛选标签已保存',
  );
}

/** Applies the user's changes to the newest conditions. The user has changed the fields in which `edited` differs from `opened`. */
function mergeCriteria(
  opened: ProspectTag,
  edited: ProspectFilterCriteria,
  newest: ProspectTag,
): ProspectFilterCriteria {
  // The form has converted `edited` in the same way. Without this, fields that the user has not touched could differ too.
  const before = frontendFilterCriteriaToApi(apiFilterCriteriaToFrontend(opened.filter_criteria));
  const isChanged = (field: string) => {
    const name = field as keyof ProspectFilterCriteria;
    return !sameValues(before[name], edited[name]);
  };
  const unchanged = Object.entries(newest.filter_criteria ?? {}).filter(([field]) => !isChanged(field));
  const changed = Object.entries(edited).filter(([field]) => isChanged(field));
  return Object.fromEntries([...unchanged, ...changed]);
}

/**
 * Saves the changes to a filter. Returns false if nothing was saved.
 * @param opened the filter as the user began to edit it; another device may have changed it since
 */
export async function editQuickFilter(
  opened: ProspectTag,
  { name, filter }: QuickFilter,
  store: Store,
): Promise<boolean> {
  const edited = frontendFilterCriteriaToApi(filter);
  if (hasNoConditions(edited)) return askForCondition();
  const tags = await readBeforeAction(getProspectTags);
  if (tags.error !== undefined) return showFailure(tags);
  const newest = tags.data.find(({ id }) => id === opened.id) ?? opened;
  const filter_criteria = mergeCriteria(opened, edited, newest);
  // Another device may have removed the conditions that the user has kept.
  if (hasNoConditions(filter_criteria)) return askForCondition();
  const changes = {
    name: name === opened.name ? newest.name : name,
    sort_order: newest.sort_order ?? 0,
    filter_criteria,
  };
  return finishSaving(store, await updateQuickFilterTag(opened.id, changes), '快捷筛选标签已更新');
}
