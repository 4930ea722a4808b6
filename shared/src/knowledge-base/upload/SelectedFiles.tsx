import { Button } from '@/design/controls/button';
import { KbModalError } from '../kit';
import { formatBytes } from '../kit/text-formats';
import styles from './selected-files.module.css';
import { formatProgressBytes, KB_UPLOAD_PREVIEW_LIMIT } from './selection';
import type { KbUploadHandle, KbUploadSelection } from './types';

function summaryOf({ accepted, errors, totalBytes }: KbUploadSelection): string {
  if (accepted.length) return `已选 ${accepted.length} 个文件 · 共 ${formatBytes(totalBytes)}`;
  return errors.length ? '先解决上面的问题，再提交' : '先选文件或文件夹';
}

interface SelectedFilesProps extends Pick<KbUploadHandle, 'state' | 'progress' | 'status' | 'error'> {
  /** Files cannot be removed. */
  locked: boolean;
  onRemove: (key: string) => void;
  onClear: () => void;
}

/** The selected files with their errors and the upload's progress. */
export function SelectedFiles(props: SelectedFilesProps) {
  const { state, progress, status, error, locked, onRemove, onClear } = props;
  const { accepted, errors, ignoredCount } = state;
  const more = accepted.length - KB_UPLOAD_PREVIEW_LIMIT;
  const renderRemoveButton = (key: string, label: string) => (
    <Button tone="quiet" size="small" aria-label={label} disabled={locked} onClick={() => onRemove(key)}>
      移除
    </Button>
  );
  return (
    <div className={styles.files}>
      {errors.length ? (
        <ul className={styles.errors} role="alert">
          {errors.map(({ key, message }) => (
            <li key={key}>
              <span>{message}</span>
              {key === 'batch-size' ? null : renderRemoveButton(key, '移除这个冲突项')}
            </li>
          ))}
        </ul>
      ) : null}
      <div className={styles.summary}>
        <span>{summaryOf(state)}</span>
        {accepted.length || errors.length || ignoredCount ? (
          <Button size="small" disabled={locked} onClick={onClear} data-testid="kb-onboarding-upload-clear">
            清空重选
          </Button>
        ) : null}
      </div>
      {accepted.length ? (
        <ul className={styles.list}>
          {accepted.slice(0, KB_UPLOAD_PREVIEW_LIMIT).map(({ key, path, bytes }) => (
            <li key={key}>
              <span className="sw-one-line" title={path}>
                {path}
              </span>
              <small>{formatBytes(bytes)}</small>
              {renderRemoveButton(key, `移除：${path}`)}
            </li>
          ))}
          {more > 0 ? <li className={styles.quiet}>还有 {more} 个文件…</li> : null}
        </ul>
      ) : null}
      {ignoredCount ? <p className={styles.quiet}>已忽略 {ignoredCount} 个隐藏文件/目录</p> : null}
      {progress ? <Progress {...progress} /> : null}
      {error ? <KbModalError text={error} /> : null}
      {status ? (
        <p className={styles.quiet} role="status">
          {status}
        </p>
      ) : null}
    </div>
  );
}

function Progress({ loaded, total }: { loaded: number; total: number }) {
  const percent = total > 0 ? Math.min(100, Math.round((loaded / total) * 100)) : 0;
  const all = total > 0 ? ` / ${formatProgressBytes(total)}` : '';
  return (
    <div className={styles.progress}>
      <div role="progressbar" aria-label="上传进度" aria-valuenow={percent}>
        <i style={{ width: `${percent}%` }} />
      </div>
      正在上传 {formatProgressBytes(loaded)}
      {all}
    </div>
  );
}
