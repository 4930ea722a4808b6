import { FileSpreadsheet } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { Loaded } from '@/design/screen';
import { getProspectCompanyImportPreview } from '../data/calls/import';
import type { ProspectImportJob } from '../data/import-job';
import { refusalText } from './refusal-text';
import styles from './import.module.css';
import {
  formatImportJobTime,
  importJobFilesLabel,
  importJobView,
  stageOfJob,
  type OpenedStage,
} from './jobs';
import { Problem } from './Problem';
import { useImportJobs } from './use-import-jobs';

interface RecentJobsProps {
  /** Called when an upload is opened; the returned function tells whether the user has chosen nothing else since. */
  startChoice: () => () => boolean;
  onOpened: (stage: OpenedStage) => void;
}

/** The latest uploads. Companies left in them can still be imported. */
export function RecentJobs({ startChoice, onOpened }: RecentJobsProps) {
  const jobs = useImportJobs();
  const [message, setMessage] = useState<string>();
  const [openingId, setOpeningId] = useState<string | null>(null);

  const open = async (job: ProspectImportJob) => {
    const isCurrent = startChoice();
    setMessage(undefined);
    setOpeningId(job.job_id);
    const response = await getProspectCompanyImportPreview(job.job_id);
    setOpeningId((current) => (current === job.job_id ? null : current));
    if (!isCurrent()) return;
    const opened =
      response.error === undefined
        ? stageOfJob(job, response.data)
        : {
            message: refusalText(
              response,
              response.status === 404 ? '任务不存在或已过期，请重新上传' : '这次没能打开，请稍后重试',
            ),
          };
    if ('name' in opened) return onOpened(opened);
    setMessage(opened.message);
    void jobs.retry();
  };

  return (
    <section className={styles.recent}>
      <h3>最近导入</h3>
      <p className={styles.hint}>解析和结果都会保留 7 天，关掉弹窗也能回来接着提交。</p>
      <Problem text={message} />
      <Loaded
        reading={jobs}
        name="导入记录"
        loadingText="正在读取导入记录…"
        empty={<p className={styles.hint}>还没有导入记录</p>}
      >
        {(loadedJobs) => (
          <ul className={styles.files}>
            {loadedJobs.map((job) => (
              <JobLine
                key={job.job_id}
                job={job}
                isOpening={openingId === job.job_id}
                onOpen={() => void open(job)}
              />
            ))}
          </ul>
        )}
      </Loaded>
    </section>
  );
}

interface JobLineProps {
  job: ProspectImportJob;
  isOpening: boolean;
  onOpen: () => void;
}
function JobLine({ job, isOpening, onOpen }: JobLineProps) {
  const { tone, label, hint, canOpen } = importJobView(job);
  const name = importJobFilesLabel(job.files);
  const about = [formatImportJobTime(job.created_at), hint].filter(Boolean).join(' · ');
  return (
    <li>
      <FileSpreadsheet size={20} strokeWidth={1.6} aria-hidden />
      <div className={styles.fileText}>
        <strong title={name}>{name}</strong>
        {about ? <small>{about}</small> : null}
      </div>
      <span className={styles.pill} data-tone={tone}>
        {label}
      </span>
      {canOpen ? (
        <Button size="small" aria-label={`去导入 ${name}`} disabled={isOpening} onClick={onOpen}>
          {isOpening ? <Spinner size={14} /> : null}
          去导入
        </Button>
      ) : null}
    </li>
  );
}
