import type { StoreApi } from 'zustand';
import type { ProspectTag } from '../data/tag';
import type { CustomerContextValue } from './store';

type Store = Pick<StoreApi<CustomerContextValue>, 'getState'>;

/** Shows a saved tag immediately, then refreshes all tags; that may fail. */
export async function upsertTag({ getState }: Store, tag: ProspectTag): Promise<void> {
  const { tags, setTags, refreshTags } = getState();
  const { id, name, sort_order, filter_criteria } = tag;
  const changed = { name, sort_order, ...(filter_criteria ? { filter_criteria } : {}) };
  const isKnown = tags.some((other) => other.id === id);
  setTags(
    isKnown ? tags.map((other) => (other.id === id ? { ...other, ...changed } : other)) : [...tags, tag],
  );
  await refreshTags();
}

/** Removes a deleted tag immediately, then refreshes all tags. */
export async function removeTag({ getState }: Store, { id }: ProspectTag): Promise<void> {
  const { tags, setTags, refreshTags } = getState();
  setTags(tags.filter((tag) => tag.id !== id));
  await refreshTags();
}
