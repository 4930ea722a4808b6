import type { ProspectTag } from '../../data/tag';
import { isQuickFilterTag } from '../../rules/tags';

/** Selection changes by tag id since the dialog was opened; other tags are as saved. */
export type TagChanges = ReadonlyMap<number, boolean>;

interface Selection {
  /** The company's saved tags. */
  saved: readonly ProspectTag[];
  offered: readonly ProspectTag[];
  changes: TagChanges;
}

const idsOf = (tags: readonly ProspectTag[]) => new Set(tags.map(({ id }) => id));

export const isTagSelected = ({ saved, changes }: Omit<Selection, 'offered'>, id: number): boolean =>
  changes.get(id) ?? saved.some((tag) => tag.id === id);

export function hasTagChanges({ saved, offered, changes }: Selection): boolean {
  const savedIds = idsOf(saved);
  return offered.some(({ id }) => (changes.get(id) ?? savedIds.has(id)) !== savedIds.has(id));
}

/** Returns all tag ids of the company after the changes. Other users' tags, which are not offered, stay. */
export function tagIdsToSend(selection: Selection, all: readonly ProspectTag[]): number[] {
  const [savedIds, offeredIds, existingIds] = [selection.saved, selection.offered, all].map(idsOf) as [
    Set<number>,
    Set<number>,
    Set<number>,
  ];
  const others = selection.saved.filter(
    (tag) => !offeredIds.has(tag.id) && existingIds.has(tag.id) && !isQuickFilterTag(tag),
  );
  return [
    ...selection.offered.filter(({ id }) => selection.changes.get(id) ?? savedIds.has(id)),
    ...others,
  ].map(({ id }) => id);
}
