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

const ASK_EVERY_MS = 1750;
/**
 * So many looks in a row may go unanswered: the files are being read all the same, also while the service gets a new version.
 * Whoever is told of a failure uploads them once more.
 */
const LOST_LOOKS_ALLOWED = 30;
const SLOW_AFTER_MS = 60_000;

type Look = ProspectImportPreview | FailedResult;
const isRefused = (now: Look): now is FailedResult => 'error' in now;
const hasEnded = (now: Look) => isRefused(now) || ['done', 'empty', 'failed'].includes(now.state ?? '');

/** A refusal is final, unlike an answer that got lost. */
async function look(jobId: string): Promise<ApiResult<Look>> {
  const answer = await getProspectCompanyImportPreview(jobId);
  return answer.error !== undefined && isPermanentRefusal(answer.status)
    ? { data: answer, status: 200 }
    : answer;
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
  const parsed = useEffectEvent(onParsed);

  useEffect(() => {
    const leaving = new AbortController();
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER_MS);
    const follow = async () => {
      const outcome = await poll({
        ask: () => look(jobId),
        ended: hasEnded,
        every: ASK_EVERY_MS,
        atMost: Infinity,
        failuresAllowed: LOST_LOOKS_ALLOWED,
        onAnswer: (now) => setRunning(!isRefused(now) && now.state === 'running'),
        signal: leaving.signal,
      });
      const tell = (answer: FailedResult) => setFailure(refusalText(answer, '解析失败，请重新上传'));
      if (outcome.end === 'failed') tell(outcome.failure);
      if (outcome.end !== 'done') return;
      if (isRefused(outcome.answer)) tell(outcome.answer);
      else if (outcome.answer.state === 'failed') setFailure('解析失败，请检查文件内容后重新上传');
      else parsed(rowsOfPreview(jobId, outcome.answer));
    };
    void follow();
    return () => {
      leaving.abort();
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
