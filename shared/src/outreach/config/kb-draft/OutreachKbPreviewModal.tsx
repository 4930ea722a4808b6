import { RotateCw, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { ConfirmDialog, GeneralModal } from '@/design/controls/modal';
import { NextStepButton } from '@/design/controls/step-button';
import { useScreenFlag } from '@/design/theme';
import { applyDraft, buildReviewedChange, findChangedSettings, readDraftSettings } from './draft-settings';
import styles from './kb-draft.module.css';
import { OutreachKbPreviewCompare, type ComparedForm } from './OutreachKbPreviewCompare';
import type { OutreachKbPreviewModalProps } from './props';

const MIN_WIDTH_FOR_COLUMNS = 900;

/** Lets the user review and edit a draft before it is applied to the form. Does not save. */
export function OutreachKbPreviewModal(props: OutreachKbPreviewModalProps) {
  const { draft, form, onApply, onClose, onRetry } = props;
  const isCompact = useScreenFlag(
    (screen) => screen.isMobile || screen.isMobileWeb || screen.width < MIN_WIDTH_FOR_COLUMNS,
  );
  // Calculated once: the form may still change below the dialog, when a save ends.
  const [before] = useState<ComparedForm>(() => ({
    name: form.name.trim() || '未命名助手',
    settings: readDraftSettings(form.prompt_slots),
  }));
  const [drafted] = useState<ComparedForm>(() => ({
    name: before.name,
    settings: applyDraft(before.settings, draft.patch),
  }));
  const [after, setAfter] = useState(drafted);
  const [isConfirmingClose, setConfirmingClose] = useState(false);
  const changed = findChangedSettings(before.settings, drafted.settings);
  const apply = () => {
    const name = after.name.trim();
    onApply({
      name: name && name !== before.name ? name : undefined,
      prompt_slots: buildReviewedChange(before.settings, after.settings, draft.patch),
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
        onClose={() => (after === drafted ? onClose() : setConfirmingClose(true))}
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
              disabled={!changed.length}
              onPress={apply}
            />
          </>
        }
        formContent={
          <div className={styles.body}>
            {draft.truncated ? (
              <div className={styles.truncated} role="status">
                <TriangleAlert size={16} aria-hidden />
                <p>结果可能不完整，建议重试。</p>
                <Button size="small" Icon={RotateCw} onClick={onRetry}>
                  重新生成
                </Button>
              </div>
            ) : null}
            {changed.length ? (
              <OutreachKbPreviewCompare
                before={before}
                after={after}
                changed={changed}
                avatarUrl={form.avatar_url}
                compact={isCompact}
                onChange={setAfter}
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
