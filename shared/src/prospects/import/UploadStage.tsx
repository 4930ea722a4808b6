import { FileSpreadsheet, Upload, X } from 'lucide-react';
import { useState, type DragEvent } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { getChangedFileError, pickFiles } from '@/platform/files';
import { latestRun } from '@/platform/latest-run';
import { startProspectCompanyImport } from '../data/calls/import';
import {
  addImportFiles,
  formatProspectImportFileSize,
  PROSPECT_IMPORT_ACCEPT,
  PROSPECT_IMPORT_HINT,
  PROSPECT_IMPORT_MAX_FILES,
  totalSizeOf,
  validateProspectImportFiles,
  type ChosenFiles,
} from './files';
import { refusalText } from './refusal-text';
import styles from './import.module.css';
import type { OpenedStage } from './jobs';
import { Problem } from './Problem';
import { RecentJobs } from './RecentJobs';

interface UploadStageProps {
  chosen: ChosenFiles;
  onChoose: (chosen: ChosenFiles) => void;
  isUploading: boolean;
  /** Runs exclusively; the dialog is busy meanwhile. */
  run: (work: () => Promise<void>) => Promise<void>;
  onStarted: (jobId: string) => void;
  onOpened: (stage: OpenedStage) => void;
}

export function UploadStage(props: UploadStageProps) {
  const { chosen, onChoose, isUploading, run, onStarted, onOpened } = props;
  const { files, message } = chosen;
  // The response to an earlier choice may arrive after the user has chosen another upload or other files.
  const [choice] = useState(latestRun);
  const [isDragOver, setIsDragOver] = useState(false);

  const add = (added: readonly File[]) => {
    choice.cancel();
    onChoose(addImportFiles(files, added));
  };
  const handleDrag = (isOver: boolean) => (event: DragEvent) => {
    event.preventDefault();
    setIsDragOver(isOver && !isUploading);
  };
  const drop = (event: DragEvent) => {
    handleDrag(false)(event);
    const dropped = [...event.dataTransfer.files];
    if (dropped.length && !isUploading) add(dropped);
  };
  const pick = async () => {
    const picked = await pickFiles({
      accept: PROSPECT_IMPORT_ACCEPT,
      multiple: true,
      maxFiles: PROSPECT_IMPORT_MAX_FILES,
    });
    if (!picked.canceled) add(picked.files);
  };
  const remove = (file: File) => {
    const rest = files.filter((other) => other !== file);
    onChoose({ files: rest, message: rest.length ? validateProspectImportFiles(rest) : undefined });
  };
  const start = async () => {
    const isCurrent = choice.start();
    const problem = validateProspectImportFiles(files) ?? (await getChangedFileError(files));
    onChoose({ files, message: problem });
    if (problem) return;
    const response = await startProspectCompanyImport(files);
    if (!isCurrent()) return;
    if (response.error === undefined) return onStarted(response.data.job_id);
    onChoose({ files, message: refusalText(response, '提交解析失败，请稍后重试') });
  };

  return (
    <>
      <div className={styles.body}>
        <section
          className={styles.choose}
          data-over={isDragOver || undefined}
          onDragEnter={handleDrag(true)}
          onDragOver={handleDrag(true)}
          onDragLeave={handleDrag(false)}
          onDrop={drop}
        >
          <Upload size={28} strokeWidth={1.4} aria-hidden />
          <p>点击选择文件</p>
          <p>{PROSPECT_IMPORT_HINT}</p>
          <Button disabled={isUploading} onClick={() => void pick()}>
            选择文件
          </Button>
          <p>表头可使用中文或英文，AI 会自动识别公司名称、域名、联系方式等字段。</p>
        </section>
        {files.length ? (
          <section>
            <h3>
              已选择 {files.length} 个文件<small>{formatProspectImportFileSize(totalSizeOf(files))}</small>
            </h3>
            <ul className={styles.files}>
              {files.map((file) => (
                <li key={`${file.name} ${file.size} ${file.lastModified}`}>
                  <FileSpreadsheet size={20} strokeWidth={1.6} aria-hidden />
                  <div className={styles.fileText}>
                    <strong title={file.name}>{file.name}</strong>
                  </div>
                  <small>{formatProspectImportFileSize(file.size)}</small>
                  <IconButton
                    Icon={X}
                    label={`移除 ${file.name}`}
                    disabled={isUploading}
                    onClick={() => remove(file)}
                  />
                </li>
              ))}
            </ul>
          </section>
        ) : null}
        <RecentJobs startChoice={choice.start} onOpened={onOpened} />
      </div>
      <Problem text={message} />
      <footer className={styles.foot}>
        <p className={styles.hint}>解析在后台进行；关掉弹窗也可以稍后在「最近导入」里查看结果。</p>
        <Button tone="primary" disabled={!files.length || isUploading} onClick={() => void run(start)}>
          {isUploading ? <Spinner size={14} /> : null}
          开始解析
        </Button>
      </footer>
    </>
  );
}
