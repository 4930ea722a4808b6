import { useState } from 'react';
import { resolveOutcome } from '@/core/http/lost-response';
import { getKnowledgeBaseVersions, restoreKnowledgeBaseVersion } from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbRevision } from '../api/records';
import { KbButton } from '../kit';
import type { PageOpeners } from '../view/navigate';
import { useKbOverview } from '../use-kb-overview';
import { RestoreConfirmation } from './RestoreConfirmation';
import { formatRevisionTime } from './revision-texts';
import { RevisionDialog } from './RevisionDialog';
import { useRevisions } from './use-revisions';

/** Whether a restore was saved after the revision that was the latest one before. Others may have saved meanwhile. */
function hasNewRestore(revisions: readonly KbRevision[], latestBefore: KbRevision | undefined): boolean {
  const index = revisions.findIndex(({ id }) => id === latestBefore?.id);
  const newRevisions = index < 0 ? revisions : revisions.slice(0, index);
  return newRevisions.some(({ kind }) => kind === 'kb_restore');
}

interface KbKnowledgeVersionHistoryProps extends PageOpeners {
  onRestored: () => void;
}

/** The button that opens the revisions of the whole knowledge base. */
export function KbKnowledgeVersionHistory({ onRestored, ...openers }: KbKnowledgeVersionHistoryProps) {
  /** The open dialog: the list, or the confirmation to restore a revision. */
  const [step, setStep] = useState<'list' | KbRevision | null>(null);
  const [restoreError, setRestoreError] = useState<string | null>(null);
  /** Revisions with their files expanded. Kept here while the confirmation replaces the list. */
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set());
  const revisions = useRevisions(step !== null);
  // A restore also changes the directory and the dates in the overview.
  const { retry: reloadOverview } = useKbOverview(Infinity);
  const restore = async ({ id }: KbRevision) => {
    setRestoreError(null);
    const [latestBefore] = revisions.items;
    const response = await restoreKnowledgeBaseVersion(id);
    // A restore adds a revision of its own, which shows its success after a lost response.
    const { error } = await resolveOutcome<true, { items: KbRevision[] }>(
      response,
      getKnowledgeBaseVersions,
      ({ items }) => hasNewRestore(items, latestBefore) || undefined,
    );
    if (error !== undefined && !response.success)
      return setRestoreError(failureText(response, '恢复企业档案失败'));
    await Promise.all([revisions.retry(), reloadOverview()]);
    setStep(null);
    onRestored();
  };
  const showList = () => {
    setStep('list');
    void revisions.retry();
  };
  return (
    <>
      <KbButton
        label="版本历史"
        style={{ minWidth: 88 }}
        onPress={() => {
          setRestoreError(null);
          showList();
        }}
      />
      {step === 'list' ? (
        <RevisionDialog
          {...openers}
          revisions={revisions}
          error={restoreError}
          expanded={expanded}
          onToggleFiles={(id) => setExpanded((current) => current.symmetricDifference(new Set([id])))}
          onClose={() => setStep(null)}
          onRestore={(revision) => {
            setRestoreError(null);
            setStep(revision);
          }}
        />
      ) : step ? (
        <RestoreConfirmation
          title={`恢复到 ${formatRevisionTime(step.createdAt)} 的版本？`}
          description="只会把页面和业务档案的内容换回这一版，引用的文件保持当前内容；恢复会记一条新的整理记录。"
          error={restoreError}
          maxWidth={480}
          onClose={showList}
          onConfirm={() => restore(step)}
        />
      ) : null}
    </>
  );
}
