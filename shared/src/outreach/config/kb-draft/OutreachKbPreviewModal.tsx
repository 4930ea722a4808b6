import { RotateCw, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { ConfirmDialog, GeneralModal } from '@/design/controls/modal';
import { NextStepButton } from '@/design/controls/step-button';
import { useScreenFlag } from '@/design/theme';
import {
  buildEditedApplyPayload,
  buildKbPreviewCompareModel,
  createKbPreviewEditState,
} from './draft-settings';
import styles from './kb-draft.module.css';
import { OutreachKbPreviewCompare } from './OutreachKbPreviewCompare';
import type { OutreachKbPreviewModalProps } from './props';

const MIN_WIDTH_FOR_COLUMNS = 900;

/** Lets the user review and edit a draft before it is applied to the form. Does not save. */
export function OutreachKbPreviewModal(props: OutreachKbPreviewModalProps) {
  const { draft, form, onApply, onClose, allowRetry = true, retrying = false, onRetry } = props;
  const isCompact = useScreenFlag(
    (screen) => screen.isMobile || screen.isMobileWeb || screen.width < MIN_WIDTH_FOR_COLUMNS,
  );
  // Calculated once: the form may still change below the dialog, when a save ends.
  const [model] = useState(() =>
    buildKbPreviewCompareModel({
      data: draft,
      currentSlots: form.prompt_slots,
      agentName: form.name,
      avatarUrl: form.avatar_url,
    }),
  );
  const [unedited] = useState(() => createKbPreviewEditState(model));
  const [edits, setEdits] = useState(unedited);
  const [isConfirmingClose, setConfirmingClose] = useState(false);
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
        onClose={() => (edits === unedited ? onClose() : setConfirmingClose(true))}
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
              disabled={!model.changed.length}
              onPress={() => onApply(buildEditedApplyPayload({ patch: draft.patch, model, edits }))}
            />
          </>
        }
        formContent={
          <div className={styles.body}>
            {draft.truncated ? (
              <div className={styles.truncated} role="status">
                <TriangleAlert size={16} aria-hidden />
                <p>
                  {allowRetry ? '结果可能不完整，建议重试。' : '结果可能不完整，建议让助手重新生成后再应用。'}
                </p>
                {allowRetry ? (
                  <Button size="small" Icon={RotateCw} disabled={retrying} onClick={onRetry}>
                    {retrying ? '重试中…' : '重新生成'}
                  </Button>
                ) : null}
              </div>
            ) : null}
            {model.changed.length ? (
              <OutreachKbPreviewCompare
                model={model}
                edits={edits}
                onEditsChange={setEdits}
                compact={isCompact}
              />
            ) : (
              <EmptyNotice text="这次没有生成可用改动，可重试或关闭。" />
            )}
          </div>
        }
      />
      <ConfirmDialog
        visible={isConfirmingClose}
        title="放弃本次修改？"
        description="您在预览中改过的内容还没有应用，关闭后将丢失。"
        confirmText="放弃修改"
        cancelText="继续编辑"
        onClose={() => setConfirmingClose(false)}
        onConfirm={onClose}
      />
    </>
  );
}
