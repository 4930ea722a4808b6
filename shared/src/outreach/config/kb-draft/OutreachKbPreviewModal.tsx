import { RotateCw, TriangleAlert } from 'lucide-react';
import { useMemo, useState } from 'react';
import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { ConfirmDialog, GeneralModal } from '@/design/controls/modal';
import { NextStepButton } from '@/design/controls/step-button';
import { useScreenFlag } from '@/design/theme';
import type { OutreachKbDraft } from '../../model/config-draft';
import { buildKbPreviewCompareModel } from './compare';
import {
  buildEditedApplyPayload,
  createKbPreviewEditState,
  pickShownChanges,
  type KbPreviewEditState,
} from './edits';
import styles from './kb-draft.module.css';
import { OutreachKbPreviewCompare } from './OutreachKbPreviewCompare';
import type { OutreachKbPreviewModalProps } from './props';

const MIN_WIDTH_FOR_COLUMNS = 900;

/** Lets the user review and edit a draft before it is applied to the form. Does not save. */
export const OutreachKbPreviewModal = ({ visible, data, ...props }: OutreachKbPreviewModalProps) =>
  visible && data ? <PreviewDialog {...props} data={data} /> : null;

type PreviewDialogProps = Omit<OutreachKbPreviewModalProps, 'visible' | 'data'> & { data: OutreachKbDraft };

function PreviewDialog(props: PreviewDialogProps) {
  const { data, currentSlots, agentName, afterAgentName, avatarUrl, onApply, onClose } = props;
  const isCompact = useScreenFlag(
    (screen) => screen.isMobile || screen.isMobileWeb || screen.width < MIN_WIDTH_FOR_COLUMNS,
  );
  const model = useMemo(
    () => buildKbPreviewCompareModel({ data, currentSlots, agentName, afterAgentName, avatarUrl }),
    [data, currentSlots, agentName, afterAgentName, avatarUrl],
  );
  // Edits belong to their draft; they must survive a save of the form, which changes `model`.
  const [userEdits, setUserEdits] = useState<{ data: OutreachKbDraft; edits: KbPreviewEditState } | null>(
    null,
  );
  const edits = useMemo(
    () => (userEdits?.data === data ? userEdits.edits : createKbPreviewEditState(model)),
    [userEdits, data, model],
  );
  const [isLeaving, setLeaving] = useState(false);
  const requestClose = () => (userEdits?.data === data ? setLeaving(true) : onClose());
  const apply = () => {
    const { patch, name } = buildEditedApplyPayload({ patch: data.patch, model, edits });
    // Only the user can rename the assistant, not the draft.
    onApply({
      patch: pickShownChanges(patch, model),
      ...(name && name !== model.afterAgentName && { name }),
    });
  };
  return (
    <>
      <GeneralModal
        visible
        type="form"
        title="用企业档案优化配置"
        titleCenter
        width={isCompact ? '100%' : 960}
        maxHeight="92%"
        fromBottom={isCompact}
        actionsAlign="center"
        onClose={requestClose}
        actions={
          <>
            <NextStepButton
              text="放弃本次修改"
              backgroundColor="var(--c-bg-1)"
              textColor="var(--c-text-1)"
              borderColor="var(--c-border-1)"
              borderRadius={8}
              paddingVertical={12}
              onPress={onClose}
            />
            <NextStepButton
              text="应用优化配置"
              borderRadius={8}
              paddingVertical={12}
              disabled={!model.hasContent}
              onPress={apply}
            />
          </>
        }
        formContent={
          <div className={styles.body}>
            {props.truncated ? <Truncated {...props} /> : null}
            {model.hasContent ? (
              <OutreachKbPreviewCompare
                model={model}
                edits={edits}
                compact={isCompact}
                onEditsChange={(next) => setUserEdits({ data, edits: next })}
              />
            ) : (
              <EmptyNotice text="这次没有生成可用改动，可重试或关闭。" />
            )}
          </div>
        }
      />
      <ConfirmDialog
        visible={isLeaving}
        title="放弃本次修改？"
        description="您在预览中改过的内容还没有应用，关闭后将丢失。"
        confirmText="放弃修改"
        cancelText="继续编辑"
        onClose={() => setLeaving(false)}
        onConfirm={onClose}
      />
    </>
  );
}

const Truncated = ({ allowRetry = true, retrying = false, onRetry }: PreviewDialogProps) => {
  const canRetry = allowRetry && onRetry;
  return (
    <div className={styles.truncated} role="status">
      <TriangleAlert size={16} aria-hidden />
      <p>{canRetry ? '结果可能不完整，建议重试。' : '结果可能不完整，建议让助手重新生成后再应用。'}</p>
      {canRetry ? (
        <Button size="small" Icon={RotateCw} disabled={retrying} onClick={onRetry}>
          {retrying ? '重试中…' : '重新生成'}
        </Button>
      ) : null}
    </div>
  );
};
