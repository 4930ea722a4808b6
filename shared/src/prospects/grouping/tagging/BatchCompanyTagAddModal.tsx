import { TagPlus } from 'lucide-react';
import { useMemo, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { Button } from '@/design/controls/button';
import { FormDialog } from '@/design/controls/modal';
import { showGlobalToast } from '@/design/theme';
import { useIsMounted } from '@/platform/use-is-mounted';
import { toggleItem } from '@/platform/toggle-item';
import { useCustomerContext } from '../../store/store';
import { useCompanies } from '../../store/use-company';
import { CreateTagDialog } from '../manage/CreateTagDialog';
import { ownerOfBatch } from './owner-of-batch';
import type { BatchCompanyTagAddModalProps } from '../props';
import { TagCheckboxes } from './TagCheckboxes';
import styles from '../dialogs.module.css';
import { useOfferedTags } from './use-offered-tags';

const FAILED = '标签没有加上，请稍后重试';

/** Adds tags to several companies; existing ones stay. */
export function BatchCompanyTagAddModal({ companyIds, onSuccess, onClose }: BatchCompanyTagAddModalProps) {
  const companies = useCompanies();
  const addTags = useCustomerContext((state) => state.batchAddTagsToCompanies);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const owner = useMemo(() => ownerOfBatch(companies, companyIds) ?? userId, [companies, companyIds, userId]);
  const { ownerTags, offered } = useOfferedTags(owner);
  const [selected, setSelected] = useState<readonly number[]>([]);
  const [isCreating, setCreating] = useState(false);
  const [isBusy, setBusy] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const isStillOpen = useIsMounted();
  // A selected tag may have been deleted meanwhile.
  const chosen = selected.filter((id) => offered.some((tag) => tag.id === id));

  const confirm = async () => {
    setBusy(true);
    setFailed(false);
    const isDone = await addTags(companyIds, chosen);
    if (isDone) onSuccess?.();
    if (!isStillOpen()) {
      if (!isDone) showGlobalToast(FAILED, 'error');
      return;
    }
    setBusy(false);
    setFailed(!isDone);
    if (isDone) onClose();
  };
  return (
    <>
      <FormDialog
        visible
        onClose={onClose}
        title="批量标记为"
        width={520}
        foot={
          <>
            {hasFailed ? (
              <p className={styles.failure} role="alert">
                {FAILED}
              </p>
            ) : null}
            <Button
              tone="primary"
              className={styles.fullWidth}
              disabled={isBusy || !chosen.length || !companyIds.length}
              onClick={() => void confirm()}
            >
              {isBusy ? '提交中…' : '确认添加'}
            </Button>
          </>
        }
      >
        <div className={styles.content}>
          <p className={styles.hint}>
            {`已选择 ${companyIds.length} 家公司；以下为要追加的标签（已绑定的将跳过）。`}
          </p>
          <TagCheckboxes
            tags={offered}
            isSelected={(id) => selected.includes(id)}
            onToggle={(id) => setSelected((before) => toggleItem(before, id))}
            maxHeight={360}
          />
          <Button tone="quiet" Icon={TagPlus} className={styles.middle} onClick={() => setCreating(true)}>
            添加新标签
          </Button>
        </div>
      </FormDialog>
      {isCreating ? (
        <CreateTagDialog
          scopedTags={ownerTags}
          onCreated={({ id }) => setSelected((before) => [...before, id])}
          onClose={() => setCreating(false)}
        />
      ) : null}
    </>
  );
}
