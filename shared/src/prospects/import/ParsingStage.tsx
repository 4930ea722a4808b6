import { CircleX } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import type { ApiResult, FailedResult } from '@/core/http';
import { isPermanentRefusal } from '@/core/http/lost-response';
import { poll } from '@/core/http/poll';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { getProspectCompanyImportPreview } from '../data/calls/import';
import type { ProspectImportPreview } from '../data/import-job';
import { refusalText } from './refusal-text';
import styles from './import.module.css';
import { rowsOfPreview, type ImportRows } from './jobs';

const POLL_INTERVAL_MS = 1750;
/**
 * Consecutive failed polls before giving up. Parsing continues at the service, also during a deployment; after a
 * reported failure users would upload the files again.
 */
const MAX_FAILED_POLLS = 30;
const SLOW_AFTER_MS = 60_000;

type Progress = ProspectImportPreview | FailedResult;
const isFailure = (progress: Progress): progress is FailedResult => 'error' in progress;
const hasEnded = (progress: Progress) =>
  isFailure(progress) || ['done', 'empty', 'failed'].includes(progress.state ?? '');

/** Treats a permanent refusal as a result, so that polling ends; lost responses are retried. */
async function readProgress(jobId: string): Promise<ApiResult<Progress>> {
  const response = await getProspectCompanyImportPreview(jobId);
  return response.error !== undefined && isPermanentRefusal(response.status)
    ? { data: response, status: 200 }
    : response;
}

interface ParsingStageProps {
  jobId: string;
  fileNames: readonly string[];
  onParsed: (rows: ImportRows) => void;
  onUploadAgain: () => void;
}

export function ParsingStage({ jobId, fileNames, onParsed, onUploadAgain }: ParsingStageProps) {
  const [isRunning, setRunning] = useState(false);
  const [isSlow, setSlow] = useState(false);
  const [failure, setFailure] = useState<string>();
  const handleParsed = useEffectEvent(onParsed);

  useEffect(() => {
    const unmounted = new AbortController();
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER_MS);
    const pollJob = async () => {
      const outcome = await poll({
        request: () => readProgress(jobId),
        hasEnded,
        intervalMs: POLL_INTERVAL_MS,
        maxRequests: Infinity,
        maxFailures: MAX_FAILED_POLLS,
        onResponse: (progress) => setRunning(!isFailure(progress) && progress.state === 'running'),
        signal: unmounted.signal,
      });
      const showFailure = (result: FailedResult) => setFailure(refusalText(result, '解析失败，请重新上传'));
      if (outcome.end === 'failed') showFailure(outcome.failure);
      if (outcome.end !== 'done') return;
      if (isFailure(outcome.result)) showFailure(outcome.result);
      else if (outcome.result.state === 'failed') setFailure('解析失败，请检查文件内容后重新上传');
      // Nothing was imported yet: the service's count would be outdated after the first import.
      else handleParsed({ ...rowsOfPreview(jobId, outcome.result), remaining: null });
    };
    void pollJob();
    return () => {
      unmounted.abort();
      clearTimeout(timer);
    };
  }, [jobId]);

  if (failure)
    return (
      <div className={styles.middle} role="alert">
        <CircleX size={40} strokeWidth={1.4} className={styles.failure} aria-hidden />
        <strong>解析失败</strong>
        <p>{failure}</p>
        <Button tone="primary" onClick={onUploadAgain}>
          重新选择文件
        </Button>
      </div>
    );
  return (
    <div className={styles.middle} role="status">
      <Spinner size={40} />
      <strong>{isRunning ? '正在识别公司资料，请稍候' : '已提交，等待解析'}</strong>
      <p>
        {isSlow
          ? '文件较大时会久一些；可以关掉弹窗，稍后在「最近导入」里查看结果。'
          : `正在解析 ${fileNames.length} 个文件，请稍候。`}
      </p>
      <ul className={styles.names}>
        {fileNames.map((name, index) => (
          <li key={`${index} ${name}`}>{name}</li>
        ))}
      </ul>
    </div>
  );
}
