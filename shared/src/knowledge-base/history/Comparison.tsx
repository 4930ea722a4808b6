import { useMemo } from 'react';
import { loadedData } from '@/core/reading';
import { FormDialog } from '@/design/controls/modal';
import { failureText } from '../api/failure-text';
import type { KbFileVersion } from '../api/records';
import { DiffChangeCard } from '../diff/DiffChangeCard';
import { buildFileVersionDiff } from '../diff/changes';
import { KbBadge, KbButton, KbModalError } from '../kit';
import styles from './history.module.css';
import { useVersionContent } from './use-version-content';

interface ComparisonProps {
  path: string;
  /** Undefined if the file is deleted. */
  current: KbFileVersion | undefined;
  target: KbFileVersion;
  onClose: () => void;
  onRestore: () => void;
}

/** Compares the current version with the target version. */
function useComparison({ path, current, target }: Pick<ComparisonProps, 'path' | 'current' | 'target'>) {
  const currentContent = useVersionContent(current ? { path, versionId: current.id } : null);
  const targetContent = useVersionContent(current ? { path, versionId: target.id } : null);
  const [before, after] = [loadedData(currentContent)?.markdown, loadedData(targetContent)?.markdown];
  const diff = useMemo(
    () => (before === undefined || after === undefined ? undefined : buildFileVersionDiff(before, after)),
    [before, after],
  );
  const problem = current
    ? ((currentContent.failure && failureText(currentContent.failure, '读取当前版本正文失败')) ??
      (targetContent.failure && failureText(targetContent.failure, '读取历史版本正文失败')))
    : '当前版本没有可对比的正文';
  const failed = [currentContent, targetContent].filter(({ failure }) => failure);
  const retry = failed.length ? () => Promise.all(failed.map((content) => content.retry())) : undefined;
  return { diff: problem ? undefined : diff, problem, retry };
}

export function Comparison({ onClose, onRestore, ...versions }: ComparisonProps) {
  const { versionNo } = versions.target;
  const { diff, problem, retry } = useComparison(versions);
  const count = diff?.blocks.length ?? 0;
  return (
    <FormDialog
      visible
      onClose={onClose}
      title={`回退到版本 ${versionNo} 后会发生什么？`}
      width={920}
      maxBodyHeight={420}
      head={
        <div className={styles['intro']}>
          <p className={styles['hint']}>
            {problem
              ? '无法生成这次回退的正文差异。'
              : diff
                ? `恢复后，正文会变回版本 ${versionNo} 的样子。下面按段落列出会变化的内容。`
                : '正在读取当前版本与目标版本的正文…'}
          </p>
          {count > 1 ? <KbBadge tone="brand" label={`共 ${count} 处变化`} /> : null}
          {problem ? <KbModalError text={problem} onRetry={retry} /> : null}
        </div>
      }
      foot={
        <>
          <KbButton label="返回版本列表" variant="ghost" onPress={onClose} />
          {diff ? <KbButton label="回退到此版本" variant="primary" onPress={onRestore} /> : null}
        </>
      }
    >
      {!diff && !problem ? (
        <p className={styles['state']} role="status">
          正在生成文件差异…
        </p>
      ) : null}
      {diff && !count ? <p className={styles['state']}>恢复后正文不会发生变化。</p> : null}
      <ol className={styles['changes']}>
        {diff?.blocks.map((block, index) => (
          // Both versions are immutable, so indexes are stable keys.
          <DiffChangeCard key={index} {...{ block, index, versionNo }} />
        ))}
      </ol>
      {diff?.truncated ? (
        <p className={styles['hint']}>变化较多，这里只展示前 20 处；过长的段落每处只显示前 120 行。</p>
      ) : null}
    </FormDialog>
  );
}
