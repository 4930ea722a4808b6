import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { DialogCancel, FormDialog } from '@/design/controls/modal';
import type { ProspectTag } from '../data/tag';
import { useCustomerStore } from '../store/store';
import { apiFilterCriteriaToFrontend } from './criteria';
import { removeDeletedTagsAndGroups } from './deleted-conditions';
import styles from './filter-dialog.module.css';
import {
  EMPTY_PROSPECT_ADVANCED_FILTER,
  isProspectAdvancedFilterActive,
  isSameProspectAdvancedFilter,
} from './model';
import type { FilterSources } from './props';
import { unsavableConditionsNote } from './savable-conditions';
import { editQuickFilter } from './save-quick-filter';
import { ProspectFilterSections } from './sections/ProspectFilterSections';

interface EditQuickFilterModalProps extends FilterSources {
  /** The saved filter as it was when the dialog opened. */
  tag: ProspectTag;
  onClose: () => void;
}

/** Edits the name and the conditions of a saved filter. */
export function EditQuickFilterModal({ tag, onClose, ...sources }: EditQuickFilterModalProps) {
  const { availableTags, seaGroups } = sources;
  const store = useCustomerStore();
  const [savedFilter] = useState(() => apiFilterCriteriaToFrontend(tag.filter_criteria));
  // `availableTags` is loaded, since `tag` comes from it: a tag that it lacks was deleted.
  const [filter, setFilter] = useState(() =>
    removeDeletedTagsAndGroups(savedFilter, availableTags, seaGroups),
  );
  const [name, setName] = useState(tag.name);
  const [isSaving, setSaving] = useState(false);
  const isChanged = !isSameProspectAdvancedFilter(filter, savedFilter) || name.trim() !== tag.name.trim();
  const unsavableNote = unsavableConditionsNote(filter);

  const save = async () => {
    setSaving(true);
    const isSaved = await editQuickFilter(tag, { name: name.trim(), filter }, store);
    setSaving(false);
    if (isSaved) onClose();
  };
  return (
    <FormDialog
      visible
      // Stays open while saving, so that the input is not lost if it fails.
      isBusy={isSaving}
      onClose={onClose}
      title="编辑快捷筛选标签"
      width={576}
      fills
      head={
        <GeneralFormField label="名称">
          <GeneralTextInput
            value={name}
            onChangeText={setName}
            editable={!isSaving}
            placeholder="输入标签名称"
          />
        </GeneralFormField>
      }
      foot={
        <>
          {unsavableNote ? <p className={styles.unsavableNote}>{unsavableNote}</p> : null}
          {isProspectAdvancedFilterActive(filter) ? (
            <Button
              tone="quiet"
              disabled={isSaving}
              onClick={() => setFilter(EMPTY_PROSPECT_ADVANCED_FILTER)}
            >
              清空筛选条件
            </Button>
          ) : null}
          <DialogCancel disabled={isSaving} />
          {isChanged ? (
            <Button tone="primary" disabled={isSaving || !name.trim()} onClick={() => void save()}>
              保存
            </Button>
          ) : null}
        </>
      }
    >
      <ProspectFilterSections
        {...sources}
        filter={filter}
        onChange={(change) => {
          if (!isSaving) setFilter((current) => ({ ...current, ...change }));
        }}
      />
    </FormDialog>
  );
}
