import type { ProspectTag } from '../../data/tag';
import { isQuickFilterTag } from '../../rules/tags';

/** Selection changes by tag id since the dialog was opened; other tags are as saved. */
export type TagChanges = ReadonlyMap<number, boolean>;

interface Selection {
  /** The company's saved tags. */
  saved: readonly ProspectTag[];
  /** The tags that the user can select. */
  offered: readonly ProspectTag[];
  changes: TagChanges;
}

const hasTag = (tags: readonly ProspectTag[], tagId: number) => tags.some(({ id }) => id === tagId);

export const isTagSelected = ({ saved, changes }: Selection, id: number): boolean =>
  changes.get(id) ?? hasTag(saved, id);

export const hasTagChanges = (selection: Selection): boolean =>
  selection.offered.some(({ id }) => isTagSelected(selection, id) !== hasTag(selection.saved, id));

/**
 * Returns all tag ids of the company after the changes. Other users' tags, which are not offered, stay; saved filters ("quick
 * filters") do not belong to companies.
 * @param existing all tags that have not been deleted
 */
export function tagIdsToSend(selection: Selection, existing: readonly ProspectTag[]): number[] {
  const { saved, offered } = selection;
  const selected = offered.filter(({ id }) => isTagSelected(selection, id));
  const others = saved.filter(
    (tag) => !hasTag(offered, tag.id) && hasTag(existing, tag.id) && !isQuickFilterTag(tag),
  );
  return [...selected, ...others].map(({ id }) => id);
}
