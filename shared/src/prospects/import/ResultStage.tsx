import { CircleCheck } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { FigureStrip } from '@/design/screen';
import { getProspectCompanyImportPreview } from '../data/calls/import';
import { afterImportHint, importBatchResultText } from './fee';
import { refusalText } from './refusal-text';
import styles from './import.module.css';
import { rowsOfPreview, type ImportOutcome, type ImportRows } from './jobs';
import { Problem } from './Problem';

interface ResultStageProps extends ImportOutcome {
  onContinue: (rows: ImportRows) => void;
  onStartOver: () => void;
  onClose: () => void;
}

export function ResultStage(props: ResultStageProps) {
  const { jobId, result, remaining, onContinue, onStartOver, onClose } = props;
  const { created = 0, filled = 0, skipped = 0, charged } = result;
  const [isOpening, setOpening] = useState(false);
  const [message, setMessage] = useState<string>();

  const continueImport = async () => {
    setOpening(true);
    const response = await getProspectCompanyImportPreview(jobId);
    setOpening(false);
    if (response.error === undefined) onContinue(rowsOfPreview(jobId, response.data));
    else setMessage(refusalText(response, '这个任务暂时打不开，请稍后重试'));
  };
  return (
    <div className={styles.middle}>
      <CircleCheck size={40} strokeWidth={1.4} className={styles.done} aria-hidden />
      <strong>本次导入完成</strong>
      <p>{importBatchResultText(result)}</p>
      <div className={styles.figures}>
        <FigureStrip
          figures={[
            { label: '新增', value: created },
            { label: '补全', value: filled },
            { label: '跳过', value: skipped },
            ...(typeof charged === 'number' ? [{ label: '扣小鱼干', value: charged }] : []),
          ]}
        />
      </div>
      <p className={styles.hint}>{afterImportHint(result, remaining)}</p>
      <Problem text={message} />
      <div className={styles.buttons}>
        {remaining ? (
          <Button disabled={isOpening} onClick={() => void continueImport()}>
            {isOpening ? <Spinner size={14} /> : null}
            继续导入剩余 {remaining} 家
          </Button>
        ) : (
          <Button onClick={onStartOver}>继续导入</Button>
        )}
        <Button tone="primary" onClick={onClose}>
          完成
        </Button>
      </div>
    </div>
  );
}
