import type { ReactNode } from 'react';
import type { ProspectTag } from '../../data/tag';

export interface ProspectTagCounts {
  all: number;
  /** Companies by id of their tag or matching saved filter; missing means 0. */
  byTagId: ReadonlyMap<number, number>;
}

/** Props of both tag selectors. The parent owns the selection. */
export interface TagSelectorProps {
  /** Includes saved filters. */
  tags: readonly ProspectTag[];
  /** Null for all prospects. */
  activeFilterTagId: number | null;
  /** Null deselects the active tag, and so does its own id. */
  onSelectFilter: (tagId: number | null) => void;
  onPressManage: () => void;
  /** Null until counted. */
  tagCounts: ProspectTagCounts | null;
  showManageButton?: boolean;
}

export interface CustomerProspectTagBarProps extends TagSelectorProps {
  /** Before the tags. */
  leadingSlot?: ReactNode;
}
