import { useEffect, useRef, useState } from 'react';
import { ConfirmDialog, DialogClose, GeneralModal } from '@/design/controls/modal';
import { useResponsive } from '@/design/theme';
import type { ProspectImportCommitResult } from '../data/import-job';
import type { ChosenFiles } from './files';
import styles from './import.module.css';
import type { ImportRows, OpenedStage } from './jobs';
import { ParsingStage } from './ParsingStage';
import { PreviewStage } from './PreviewStage';
import type { ProspectImportModalProps } from './props';
import { ResultStage } from './ResultStage';
import { UploadStage } from './UploadStage';

type Stage = { name: 'upload' } | { name: 'parsing'; jobId: string } | OpenedStage;

const STEP_LABELS = ['上传文件', '预览确认', '导入结果'];
const STEP_OF: Record<Stage['name'], number> = { upload: 0, parsing: 0, preview: 1, result: 2 };
const NO_FILES: ChosenFiles = { files: [], message: undefined };

/** Imports companies from the user's files. */
export function ProspectImportModal({ onClose, onImported }: ProspectImportModalProps) {
  const [stage, setStage] = useState<Stage>({ name: 'upload' });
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
    if (stage.name === 'upload' || stage.name === 'result') onClose();
    else setLeaving(true);
  };

  const stageBox = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The focused button was removed with its stage.
    if (document.activeElement === document.body) stageBox.current?.focus();
  }, [stage.name]);

  const uploadAgain = () => setStage({ name: 'upload' });
  const showPreview = (rows: ImportRows) => setStage({ name: 'preview', rows });
  const showResult = (rows: ImportRows) => (result: ProspectImportCommitResult) => {
    const remaining = result.all_imported ? 0 : (result.remaining_count ?? rows.remaining);
    setStage({ name: 'result', jobId: rows.jobId, result, remaining });
    onImported(result);
  };

  const renderStage = () => {
    switch (stage.name) {
      case 'upload':
        return (
          <UploadStage
            chosen={chosen}
            onChoose={setChosen}
            isUploading={isBusy}
            run={run}
            onStarted={(jobId) => setStage({ name: 'parsing', jobId })}
            onOpened={(opened) => {
              setChosen(NO_FILES);
              setStage(opened);
            }}
          />
        );
      case 'parsing':
        return (
          <ParsingStage
            jobId={stage.jobId}
            fileNames={chosen.files.map(({ name }) => name)}
            onParsed={showPreview}
            onUploadAgain={uploadAgain}
          />
        );
      case 'preview':
        return (
          <PreviewStage
            rows={stage.rows}
            isCommitting={isBusy}
            isLeaving={isLeaving}
            run={run}
            onUploadAgain={uploadAgain}
            onImported={showResult(stage.rows)}
          />
        );
      case 'result':
        return (
          <ResultStage
            {...stage}
            onContinue={showPreview}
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
                    data-reached={step <= STEP_OF[stage.name] || undefined}
                    aria-current={step === STEP_OF[stage.name] ? 'step' : undefined}
                  >
                    {label}
                  </li>
                ))}
              </ol>
              <DialogClose label="关闭导入潜客弹窗" disabled={isBusy} onClick={requestClose} />
            </header>
            <div
              ref={stageBox}
              className={styles.stage}
              role="group"
              aria-label={STEP_LABELS[STEP_OF[stage.name]]}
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
          stage.name === 'parsing'
            ? '关闭后任务会在后台继续，可以在「最近导入」里查看结果。'
            : '关闭后这次勾选不会提交；任务会保留在「最近导入」里，可以稍后回来继续。'
        }
        cancelText="退出导入"
        // Also for Escape, so that pressing it twice leaves the import.
        onClose={onClose}
        confirmText="继续编辑"
        onConfirm={() => setLeaving(false)}
      />
    </>
  );
}
