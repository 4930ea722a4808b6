import { useState } from 'react';
import { awaitResult, GATEWAY_TIMEOUT, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { loadedData, useReading } from '@/core/reading';
import {
  getKnowledgeBaseFileVersionContent,
  getKnowledgeBaseFileVersions,
  restoreKnowledgeBaseFileVersion,
} from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbFileVersion } from '../api/records';
import { KbButton } from '../kit';
import { useKbOverview } from '../use-kb-overview';
import { Comparison } from './Comparison';
import { RestoreConfirmation } from './RestoreConfirmation';
import { VersionList } from './VersionList';

/** The open dialog. */
type Step = { kind: 'list' } | { kind: 'comparison' | 'confirmation'; version: KbFileVersion };

const currentOf = (list: { versions: KbFileVersion[] } | undefined) =>
  list?.versions.find(({ current }) => current);

/** Whether two versions have the same text. After a lost response, a new version may also be another user's change. */
async function isSameText(path: string, ...ids: [string, string]): Promise<boolean> {
  const [one, other] = await Promise.all(
    ids.map((versionId) => getKnowledgeBaseFileVersionContent({ path, versionId })),
  );
  return Boolean(one?.success && other?.success && one.data.markdown === other.data.markdown);
}

interface KbVersionHistoryProps {
  /** The page or document; null renders nothing. */
  path: string | null;
  onRestored: () => void;
}

/** The button that opens the earlier versions of a page or document. */
export const KbVersionHistory = ({ path, onRestored }: KbVersionHistoryProps) =>
  path ? <History key={path} path={path} onRestored={onRestored} /> : null;

function History({ path, onRestored }: { path: string; onRestored: () => void }) {
  const [step, setStep] = useState<Step | null>(null);
  const [restoreError, setRestoreError] = useState<string | null>(null);
  const versions = useReading(step && ['knowledge base', 'versions', path], () =>
    getKnowledgeBaseFileVersions(path),
  );
  const { retry: reloadOverview } = useKbOverview(Infinity);
  const current = currentOf(loadedData(versions));
  const showList = () => {
    setRestoreError(null);
    setStep({ kind: 'list' });
    void versions.retry();
  };
  const restore = async ({ id }: KbFileVersion) => {
    setRestoreError(null);
    const response = await restoreKnowledgeBaseFileVersion(path, id);
    if (response.status === GATEWAY_TIMEOUT)
      await awaitResult(
        () => getKnowledgeBaseFileVersions(path),
        (list) => currentOf(list)?.id !== current?.id || undefined,
        LATE_MS,
      );
    // Reloads after a failure too: the version may be deleted, or only the response was lost.
    const latest = currentOf(await versions.retry());
    const isChanged = latest !== undefined && latest.id !== current?.id;
    if (
      response.success ||
      (isResponseLost(response) && isChanged && (await isSameText(path, latest.id, id)))
    ) {
      onRestored();
      void reloadOverview();
    } else setRestoreError(failureText(response, '恢复失败'));
    setStep({ kind: 'list' });
  };
  return (
    <>
      <KbButton small label="版本历史" onPress={showList} />
      {step?.kind === 'list' ? (
        <VersionList
          versions={versions}
          error={restoreError}
          onClose={() => setStep(null)}
          onCompare={(version) => setStep({ kind: 'comparison', version })}
          onRestore={(version) => setStep({ kind: 'confirmation', version })}
        />
      ) : null}
      {step?.kind === 'comparison' ? (
        <Comparison
          path={path}
          current={current?.isTombstone ? undefined : current}
          target={step.version}
          onClose={showList}
          onRestore={() => setStep({ kind: 'confirmation', version: step.version })}
        />
      ) : null}
      {step?.kind === 'confirmation' ? (
        <RestoreConfirmation
          title={`回退到版本 ${step.version.versionNo}？`}
          description="回退只切换当前版本，不会删除现有版本；之后仍可以再切回来。"
          maxWidth={460}
          onClose={showList}
          onConfirm={() => restore(step.version)}
        />
      ) : null}
    </>
  );
}
