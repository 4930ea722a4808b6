import { useState } from 'react';
import { isResponseLost } from '@/core/http/lost-response';
import { restoreKnowledgeBaseVersion } from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbRevision } from '../api/records';
import { KbButton } from '../kit';
import type { PageOpeners } from '../view/navigate';
import { useKbOverview } from '../use-kb-overview';
import { RestoreConfirmation } from './RestoreConfirmation';
import { formatRevisionTime } from './revision-texts';
import { RevisionDialog } from './RevisionDialog';
import { useRevisions } from './use-revisions';

interface KbKnowledgeVersionHistoryProps extends PageOpeners {
  onRestored: () => void;
}

/** The button that leads to earlier states of the whole knowledge base. */
export function KbKnowledgeVersionHistory({ onRestored, ...opens }: KbKnowledgeVersionHistoryProps) {
  const [step, setStep] = useState<'list' | KbRevision | null>(null);
  const [refusal, setRefusal] = useState<string | null>(null);
  /** Revisions whose files are shown; the way back from a question finds them so. */
  const [unfolded, setUnfolded] = useState<ReadonlySet<string>>(new Set());
  const revisions = useRevisions(step !== null);
  // Its directory and its dates are those of the pages that come back.
  const { retry: readOverview } = useKbOverview(Infinity);
  const restore = async ({ id }: KbRevision) => {
    setRefusal(null);
    const [latest] = revisions.items;
    const answer = await restoreKnowledgeBaseVersion(id);
    const now = answer.success || isResponseLost(answer) ? await revisions.retry() : undefined;
    // A restore writes a revision of its own, also when its answer is lost. Others may have saved something meanwhile.
    const known = now?.items.findIndex(({ id: one }) => one === latest?.id) ?? 0;
    const added = known < 0 ? now?.items : now?.items.slice(0, known);
    const isDone = answer.success || added?.some(({ kind }) => kind === 'kb_restore');
    if (!isDone) return setRefusal(failureText(answer, '恢复企业档案失败'));
    await readOverview();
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
          setRefusal(null);
          showList();
        }}
      />
      {step === 'list' ? (
        <RevisionDialog
          {...opens}
          revisions={revisions}
          refusal={refusal}
          unfolded={unfolded}
          onToggleFiles={(id) => setUnfolded((now) => now.symmetricDifference(new Set([id])))}
          onClose={() => setStep(null)}
          onRestore={(revision) => {
            setRefusal(null);
            setStep(revision);
          }}
        />
      ) : step ? (
        <RestoreConfirmation
          title={`恢复到 ${formatRevisionTime(step.createdAt)} 的版本？`}
          description="只会把页面和业务档案的内容换回这一版，引用的文件保持当前内容；恢复会记一条新的整理记录。"
          refusal={refusal}
          maxWidth={480}
          onClose={showList}
          onConfirm={() => restore(step)}
        />
      ) : null}
    </>
  );
}
