import { TagPlus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { DialogCancel, FormDialog } from '@/design/controls/modal';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useLatest } from '@/platform/use-latest';
import { removeDeletedTagsAndGroups } from './deleted-conditions';
import styles from './filter-dialog.module.css';
import {
  EMPTY_PROSPECT_ADVANCED_FILTER,
  isProspectAdvancedFilterActive,
  isSameProspectAdvancedFilter,
  type ProspectAdvancedFilter,
} from './model';
import { buildQuickFilterTagDefaultName } from './name';
import type { CustomerProspectFilterModalProps } from './props';
import { SaveQuickFilterTagModal } from './SaveQuickFilterTagModal';
import { ProspectFilterSections } from './sections/ProspectFilterSections';

/** Edits the filter of a list, and can save it as a quick filter. */
export function CustomerProspectFilterModal(props: CustomerProspectFilterModalProps) {
  const { initialFilter, onApply, onClose, ...sources } = props;
  const { availableTags, seaGroups } = sources;
  // An empty list may still be loading, so it does not mean that all tags were deleted.
  const loadedTags = availableTags?.length ? availableTags : undefined;
  const [filter, setFilter] = useState(() =>
    removeDeletedTagsAndGroups(initialFilter, loadedTags, seaGroups),
  );
  const [isNaming, setNaming] = useState(false);
  const latestFilter = useLatest(filter);
  const isStillOpen = useIsMounted();
  const isActive = isProspectAdvancedFilterActive(filter);

  const apply = (chosen: ProspectAdvancedFilter) => {
    onApply(chosen);
    onClose();
  };
  return (
    <>
      <FormDialog
        visible
        onClose={onClose}
        title="筛选数据"
        width={576}
        fills
        foot={
          <>
            {isActive ? (
              <>
                <Button
                  tone="quiet"
                  Icon={TagPlus}
                  className={styles.saveButton}
                  onClick={() => setNaming(true)}
                >
                  保存为快捷筛选标签
                </Button>
                <Button tone="quiet" onClick={() => apply(EMPTY_PROSPECT_ADVANCED_FILTER)}>
                  清空筛选条件
                </Button>
              </>
            ) : null}
            <DialogCancel />
            {isSameProspectAdvancedFilter(filter, initialFilter) ? null : (
              <Button tone="primary" onClick={() => apply(filter)}>
                确定
              </Button>
            )}
          </>
        }
      >
        <ProspectFilterSections
          {...sources}
          filter={filter}
          onChange={(change) => setFilter((current) => ({ ...current, ...change }))}
        />
      </FormDialog>
      {isNaming ? (
        <SaveQuickFilterTagModal
          defaultName={buildQuickFilterTagDefaultName(filter)}
          filter={filter}
          onClose={() => setNaming(false)}
          onSaved={() => {
            // The user may have closed the naming dialog and changed the filter meanwhile.
            if (isStillOpen() && latestFilter.current === filter) apply(filter);
          }}
        />
      ) : null}
    </>
  );
}
