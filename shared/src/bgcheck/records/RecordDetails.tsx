import type { BackgroundCheckRecord } from '../types';
import styles from './records.module.css';
import { companyRecordMeta, companyRecordProgress } from './record-texts';
import { useSecondsClock } from './use-seconds-clock';

/** The domain, source and time of a record, and the progress of a running check, updated every second. */
export function RecordDetails({ record }: { record: BackgroundCheckRecord }) {
  const now = useSecondsClock(record.status === 'running');
  const progress = companyRecordProgress(record, now);
  const meta = companyRecordMeta(record);
  return (
    <>
      <small className={styles.caption}>
        <span>{meta || (progress ? '' : '—')}</span>
        {progress ? `${meta ? ' · ' : ''}${progress.label}` : null}
      </small>
      {progress ? <CompanyRecordProgressBar name={record.company_name} percent={progress.percent} /> : null}
    </>
  );
}

const CompanyRecordProgressBar = ({ name, percent }: { name: string; percent: number }) => (
  <span className={styles.track} role="progressbar" aria-label={`${name}的背调进度`} aria-valuenow={percent}>
    <span style={{ width: `${percent}%` }} />
  </span>
);
