import type { ProspectTag } from '../../data/tag';

export interface ProspectTagCounts {
  all: number;
  /** Companies that carry a tag, or that a saved filter keeps; none for a tag that is missing here. */
  byTagId: ReadonlyMap<number, number>;
}

/** What both ways to choose a tag are given. The choice is their owner's. */
export interface TagSelectorProps {
  /** Saved filters too. */
  tags: readonly ProspectTag[];
  /** Null: all prospects. */
  activeFilterTagId: number | null;
  /** The id of the chosen tag may come again: then it is no longer chosen. */
  onSelectFilter: (tagId: number | null) => void;
  onPressManage: () => void;
  /** Null: nothing can be counted yet. */
  tagCounts: ProspectTagCounts | null;
  showManageButton?: boolean;
}
