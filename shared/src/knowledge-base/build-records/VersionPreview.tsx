import { loadedData } from '@/core/reading';
import { FormDialog } from '@/design/controls/modal';
import { failureText } from '../api/failure-text';
import type { KbRevisionItem } from '../api/records';
import { useVersionContent } from '../history/use-version-content';
import { KbMarkdown } from '../markdown/KbMarkdown';
import styles from './records.module.css';

/** Shows the version of a file that a build created, for files that have no page to open. */
export function VersionPreview({ item, onClose }: { item: KbRevisionItem; onClose: () => void }) {
  const { fileId, path, afterFileVersionId } = item;
  const reading = useVersionContent({ fileId, path, versionId: afterFileVersionId ?? '' });
  const { failure } = reading;
  const data = loadedData(reading);
  const state = failure
    ? failureText(failure, '读取历史版本失败')
    : data
      ? `版本 ${data.versionNo} · 只读`
      : '正在读取历史版本…';
  return (
    <FormDialog
      visible
      onClose={onClose}
      title={data?.displayName || '历史版本'}
      width={760}
      maxBodyHeight={560}
      head={
        <p className={styles.state} role="status">
          {state}
        </p>
      }
    >
      {data ? <KbMarkdown markdown={data.markdown} density="chat" /> : null}
    </FormDialog>
  );
}
