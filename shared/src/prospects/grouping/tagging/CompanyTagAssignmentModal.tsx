import { TagPlus } from 'lucide-react';
import { useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import { belongsToAnother } from '@/core/ownership';
import { Button } from '@/design/controls/button';
import { FormDialog } from '@/design/controls/modal';
import { showGlobalErrorNotice } from '@/design/theme';
import { useIsMounted } from '@/platform/use-is-mounted';
import { usePendingAction } from '@/platform/pending-action';
import { getProspectCompanyDetail, replaceProspectCompanyTags } from '../../data/calls/companies';
import { getProspectTags } from '../../data/calls/tags';
import type { ProspectTag } from '../../data/tag';
import { useCustomerStore } from '../../store/store';
import { useCompany } from '../../store/use-company';
import { CreateTagDialog } from '../manage/CreateTagDialog';
import type { CompanyTagAssignmentModalProps } from '../props';
import { hasTagChanges, isTagSelected, tagIdsToSend, type TagChanges } from './tag-selection';
import { TagCheckboxes } from './TagCheckboxes';
import styles from '../dialogs.module.css';
import { useOfferedTags } from './use-offered-tags';

/** Edits the tags of a company. */
export function CompanyTagAssignmentModal({
  company: initialCompany,
  onClose,
}: CompanyTagAssignmentModalProps) {
  const store = useCustomerStore();
  const company = useCompany(initialCompany.id, initialCompany);
  const { ownerTags, offered } = useOfferedTags(company.user_id);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  // Stores only the user's changes, so that refreshed tags do not reset the selection.
  const [changes, setChanges] = useState<TagChanges>(new Map());
  const [isCreating, setCreating] = useState(false);
  // Each request replaces all tags, so only one runs at a time, also after closing the dialog.
  const { pending, run } = usePendingAction<'save'>(`tags ${company.id}`);
  const isSaving = pending === 'save';
  const [failure, setFailure] = useState('');
  const isStillOpen = useIsMounted();
  const selection = { saved: company.tags ?? [], offered, changes };
  const setSelected = (id: number, isOn: boolean) => setChanges((before) => new Map(before).set(id, isOn));

  /** The request replaces all tags, so it must include those that other devices added. */
  async function sendTags(): Promise<ApiResult<ProspectTag[]>> {
    const [newest, all] = await Promise.all([
      readBeforeAction(() => getProspectCompanyDetail(company.id)),
      readBeforeAction(getProspectTags),
    ]);
    if (newest.error !== undefined) return newest;
    if (all.error !== undefined) return all;
    store.getState().setTags(all.data);
    const saved = newest.data.tags ?? selection.saved;
    const company_tag_ids = tagIdsToSend({ ...selection, saved }, all.data);
    return replaceProspectCompanyTags(company.id, { company_tag_ids });
  }
  async function sendAndClose(): Promise<void> {
    setFailure('');
    const response = await sendTags();
    if (response.error === undefined) {
      store.getState().patchCompany(company.id, { tags: response.data });
      if (isStillOpen()) onClose();
      return;
    }
    console.error('replaceProspectCompanyTags failed:', response.error);
    const fallback = '标签没有保存';
    if (isStillOpen()) setFailure(toUserMessage(response, { fallback }).message);
    else showGlobalErrorNotice(response, { fallback, onRetry: save });
  }
  const save = () => void run('save', sendAndClose);
  return (
    <>
      <FormDialog
        visible
        onClose={onClose}
        title="标记为"
        width={520}
        foot={
          <>
            {failure ? (
              <p className={styles.failure} role="alert">
                {failure}
              </p>
            ) : null}
            {belongsToAnother(company, userId) ? (
              <p className={styles.left}>只能选用该成员自己的标签</p>
            ) : (
              <Button tone="quiet" Icon={TagPlus} className={styles.left} onClick={() => setCreating(true)}>
                创建新标签
              </Button>
            )}
            <Button
              tone="primary"
              className={styles.confirm}
              disabled={isSaving || !hasTagChanges(selection)}
              onClick={save}
            >
              {isSaving ? '提交中…' : '确认'}
            </Button>
          </>
        }
      >
        <TagCheckboxes
          tags={offered}
          isSelected={(id) => isTagSelected(selection, id)}
          onToggle={(id) => setSelected(id, !isTagSelected(selection, id))}
          maxHeight={422}
        />
      </FormDialog>
      {isCreating ? (
        <CreateTagDialog
          scopedTags={ownerTags}
          onCreated={({ id }) => setSelected(id, true)}
          onClose={() => setCreating(false)}
        />
      ) : null}
    </>
  );
}
