import type { ReactNode } from 'react';
import type { ProspectTag } from '../../data/tag';

export interface ProspectTagCounts {
  all: number;
  /** The number of companies that have the tag or match the saved filter, by its id; missing means 0. */
  byTagId: ReadonlyMap<number, number>;
}

/** Props of both tag selectors. The parent owns the selection. */
export interface TagSelectorProps {
  /** Includes saved filters. */
  tags: readonly ProspectTag[];
  /** Null for all prospects. */
  activeFilterTagId: number | null;
  /** Null and the id of the active tag both deselect it. */
  onSelectFilter: (tagId: number | null) => void;
  onPressManage: () => void;
  /** Null until counted. */
  tagCounts: ProspectTagCounts | null;
  /** False for a colleague's tags. */
  showManageButton?: boolean;
}

export interface CustomerProspectTagBarProps extends TagSelectorProps {
  /** Before the tags. */
  leadingSlot?: ReactNode;
}
