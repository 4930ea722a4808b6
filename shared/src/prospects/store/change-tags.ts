import type { StoreApi } from 'zustand';
import type { ProspectTag } from '../data/tag';
import type { CustomerContextValue } from './store';

type Store = Pick<StoreApi<CustomerContextValue>, 'getState'>;

/** A tag that the service has stored is offered at once: reading all of them anew may fail. */
export async function keepTag({ getState }: Store, tag: ProspectTag): Promise<void> {
  const { tags, setTags, refreshTags } = getState();
  const { id, name, sort_order, filter_criteria } = tag;
  const changed = { name, sort_order, ...(filter_criteria ? { filter_criteria } : {}) };
  const isKnown = tags.some((known) => known.id === id);
  setTags(
    isKnown ? tags.map((known) => (known.id === id ? { ...known, ...changed } : known)) : [...tags, tag],
  );
  await refreshTags();
}

/** The same for one that has been deleted. */
export async function dropTag({ getState }: Store, { id }: ProspectTag): Promise<void> {
  const { tags, setTags, refreshTags } = getState();
  setTags(tags.filter((tag) => tag.id !== id));
  await refreshTags();
}
