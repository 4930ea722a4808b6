import { TagPlus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { DialogCancel, FormDialog } from '@/design/controls/modal';
import { useIsMounted } from '@/platform/use-is-mounted';
import { apiFilterCriteriaToFrontend } from './criteria';
import styles from './filter-dialog.module.css';
import {
  cloneProspectAdvancedFilter,
  EMPTY_PROSPECT_ADVANCED_FILTER,
  isProspectAdvancedFilterActive,
  isSameProspectAdvancedFilter,
  type ProspectAdvancedFilter,
} from './model';
import { buildQuickFilterTagDefaultName } from './name';
import type { CustomerProspectFilterModalProps } from './props';
import { SaveQuickFilterTagModal } from './SaveQuickFilterTagModal';
import { ProspectFilterSections } from './sections/ProspectFilterSections';
import { withoutUnsavable, unsavableConditionsNote } from './savable-conditions';
import { removeDeletedConditions } from './deleted-conditions';

/** Edits the filter of a list, or the name and conditions of a saved filter. */
export function CustomerProspectFilterModal(props: CustomerProspectFilterModalProps) {
  const { visible, mode = 'filter', editTag, initialFilter = EMPTY_PROSPECT_ADVANCED_FILTER } = props;
  if (!visible) return null;
  const isEditing = mode === 'editQuickFilter';
  const baseline = isEditing ? apiFilterCriteriaToFrontend(editTag?.filter_criteria) : initialFilter;
  const name = isEditing ? (editTag?.name ?? '') : '';
  // A different initial filter resets the draft.
  return (
    <FilterDialog
      key={JSON.stringify([mode, name, baseline])}
      {...props}
      {...{ isEditing, baseline, name }}
    />
  );
}

interface DraftProps extends CustomerProspectFilterModalProps {
  isEditing: boolean;
  baseline: ProspectAdvancedFilter;
  name: string;
}

function FilterDialog({ isEditing, baseline, name: savedName, ...props }: DraftProps) {
  const { onClose, onApply, onSaveQuickFilter, editTag, ...sources } = props;
  const [filter, setFilter] = useState(() =>
    // Deleted tags and groups are not shown, so the user could not remove them.
    cloneProspectAdvancedFilter(
      removeDeletedConditions(
        baseline,
        sources.availableTags?.length ? sources.availableTags : undefined,
        sources.seaGroups,
      ),
    ),
  );
  const [name, setName] = useState(savedName);
  const [isSaving, setSaving] = useState(false);
  const [isNaming, setNaming] = useState(false);
  const isStillOpen = useIsMounted();
  const isActive = isProspectAdvancedFilterActive(filter);
  const isDirty =
    !isSameProspectAdvancedFilter(filter, baseline) || (isEditing && name.trim() !== savedName.trim());

  const apply = (chosen: ProspectAdvancedFilter) => {
    onApply?.(cloneProspectAdvancedFilter(chosen));
    onClose();
  };
  const clear = () => {
    if (isSaving) return;
    if (isEditing) setFilter(cloneProspectAdvancedFilter(EMPTY_PROSPECT_ADVANCED_FILTER));
    else apply(EMPTY_PROSPECT_ADVANCED_FILTER);
  };
  const save = async () => {
    if (isSaving || !editTag || !onSaveQuickFilter || !name.trim()) return;
    setSaving(true);
    const isSaved = await onSaveQuickFilter({ name: name.trim(), filter });
    if (!isStillOpen()) return;
    setSaving(false);
    if (isSaved) onClose();
  };
  const leave = () => (isSaving ? undefined : onClose());
  const unsavableNote = isEditing ? unsavableConditionsNote(filter) : undefined;
  return (
    <>
      <FormDialog
        visible
        // Stays open while saving, so that the input is not lost if it fails.
        onClose={leave}
        title={isEditing ? '编辑快捷筛选标签' : '筛选数据'}
        width={576}
        fills
        head={
          isEditing ? (
            <GeneralFormField label="名称">
              <GeneralTextInput
                value={name}
                onChangeText={setName}
                editable={!isSaving}
                placeholder="输入标签名称"
              />
            </GeneralFormField>
          ) : null
        }
        foot={
          <>
            {unsavableNote ? <p className={styles.unsavableNote}>{unsavableNote}</p> : null}
            {!isEditing && isActive ? (
              <Button
                tone="quiet"
                Icon={TagPlus}
                className={styles.saveButton}
                onClick={() => setNaming(true)}
              >
                保存为快捷筛选标签
              </Button>
            ) : null}
            {isActive ? (
              <Button tone="quiet" onClick={clear}>
                清空筛选条件
              </Button>
            ) : null}
            <DialogCancel disabled={isSaving} />
            {isDirty ? (
              <Button
                tone="primary"
                disabled={isSaving || (isEditing && !name.trim())}
                onClick={() => (isEditing ? void save() : apply(filter))}
              >
                {isEditing ? '保存' : '确定'}
              </Button>
            ) : null}
          </>
        }
      >
        <ProspectFilterSections
          {...sources}
          filter={filter}
          onChange={(changed) => {
            if (!isSaving) setFilter((before) => ({ ...before, ...changed }));
          }}
        />
      </FormDialog>
      {isNaming ? (
        <SaveQuickFilterTagModal
          defaultName={buildQuickFilterTagDefaultName(withoutUnsavable(filter))}
          filter={filter}
          onClose={() => setNaming(false)}
          onSaved={() => {
            if (isStillOpen()) apply(filter);
          }}
        />
      ) : null}
    </>
  );
}
