import { useEffect, useRef, useState } from 'react';
import { ConfirmDialog, DialogClose, GeneralModal } from '@/design/controls/modal';
import { useResponsive } from '@/design/theme';
import type { ProspectImportCommitResult } from '../data/import-job';
import type { ChosenFiles } from './files';
import styles from './import.module.css';
import type { ImportOutcome, ImportRows, OpenedJob } from './jobs';
import { ParsingStage } from './ParsingStage';
import { PreviewStage } from './PreviewStage';
import type { ProspectImportModalProps } from './props';
import { ResultStage } from './ResultStage';
import { UploadStage } from './UploadStage';

type Stage =
  | { at: 'upload' }
  | { at: 'parsing'; jobId: string }
  | { at: 'preview'; rows: ImportRows }
  | ({ at: 'result' } & ImportOutcome);

const STEP_LABELS = ['上传文件', '预览确认', '导入结果'];
const STEP_OF: Record<Stage['at'], number> = { upload: 0, parsing: 0, preview: 1, result: 2 };
const NO_FILES: ChosenFiles = { files: [], message: undefined };

/** Imports companies from the user's files. Each opening starts over. */
export const ProspectImportModal = ({ visible, ...props }: ProspectImportModalProps) =>
  visible ? <ImportDialog {...props} /> : null;

function ImportDialog({ onClose, onImported }: Omit<ProspectImportModalProps, 'visible'>) {
  const [stage, setStage] = useState<Stage>({ at: 'upload' });
  const [chosen, setChosen] = useState(NO_FILES);
  const [isBusy, setBusy] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  const { width, height } = useResponsive();

  const isRunning = useRef(false);
  /** Runs one upload or import at a time; the dialog cannot be closed meanwhile. */
  const run = async (work: () => Promise<void>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    await work();
    isRunning.current = false;
    setBusy(false);
  };
  const requestClose = () => {
    if (isBusy) return;
    if (stage.at === 'upload' || stage.at === 'result') onClose();
    else setLeaving(true);
  };

  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The focused button was removed with its stage.
    if (document.activeElement === document.body) place.current?.focus();
  }, [stage.at]);

  const uploadAgain = () => setStage({ at: 'upload' });
  const preview = (rows: ImportRows) => setStage({ at: 'preview', rows });
  const opened = (job: Exclude<OpenedJob, { message: string }>) => {
    setChosen(NO_FILES);
    if ('rows' in job) preview(job.rows);
    else setStage({ at: 'result', ...job.outcome });
  };
  const imported = (rows: ImportRows) => (result: ProspectImportCommitResult) => {
    const remaining = result.remaining_count ?? rows.remaining;
    setStage({ at: 'result', jobId: rows.jobId, result, remaining });
    onImported?.(result);
  };

  const renderStage = () => {
    switch (stage.at) {
      case 'upload':
        return (
          <UploadStage
            chosen={chosen}
            onChoose={setChosen}
            isUploading={isBusy}
            run={run}
            onStarted={(jobId) => setStage({ at: 'parsing', jobId })}
            onOpened={opened}
          />
        );
      case 'parsing':
        return (
          <ParsingStage
            jobId={stage.jobId}
            fileNames={chosen.files.map(({ name }) => name)}
            onParsed={preview}
            onUploadAgain={uploadAgain}
          />
        );
      case 'preview':
        return (
          <PreviewStage
            rows={stage.rows}
            isCommitting={isBusy}
            run={run}
            onUploadAgain={uploadAgain}
            onImported={imported(stage.rows)}
          />
        );
      case 'result':
        return (
          <ResultStage
            {...stage}
            onContinue={preview}
            onStartOver={() => {
              setChosen(NO_FILES);
              uploadAgain();
            }}
            onClose={onClose}
          />
        );
    }
  };
  return (
    <>
      <GeneralModal
        visible
        accessibilityLabel="导入潜客"
        onClose={requestClose}
        closable={!isBusy}
        showButton={false}
        width={Math.min(960, Math.max(560, width - 48))}
        height={Math.min(720, Math.max(520, Math.floor(height * 0.82)))}
        formContent={
          <div className={styles.dialog}>
            <header className={styles.head}>
              <div>
                <h2>导入潜客</h2>
                <p className={styles.hint}>从 Excel 或 CSV 批量识别公司资料</p>
              </div>
              <ol className={styles.steps} aria-label="导入步骤">
                {STEP_LABELS.map((label, step) => (
                  <li
                    key={label}
                    data-reached={step <= STEP_OF[stage.at] || undefined}
                    aria-current={step === STEP_OF[stage.at] ? 'step' : undefined}
                  >
                    {label}
                  </li>
                ))}
              </ol>
              <DialogClose label="关闭导入潜客弹窗" disabled={isBusy} onClick={requestClose} />
            </header>
            <div
              ref={place}
              className={styles.stage}
              role="group"
              aria-label={STEP_LABELS[STEP_OF[stage.at]]}
              tabIndex={-1}
              data-sw-ring="none"
            >
              {renderStage()}
            </div>
          </div>
        }
      />
      <ConfirmDialog
        visible={isLeaving}
        title="退出本次导入？"
        maxWidth={420}
        description={
          stage.at === 'parsing'
            ? '关闭后任务会在后台继续，可以在「最近导入」里查看结果。'
            : '关闭后这次勾选不会提交；任务会保留在「最近导入」里，可以稍后回来继续。'
        }
        cancelText="退出导入"
        onClose={onClose}
        confirmText="继续编辑"
        onConfirm={() => setLeaving(false)}
      />
    </>
  );
}
