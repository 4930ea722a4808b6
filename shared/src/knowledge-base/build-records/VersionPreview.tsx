import { loadedData } from '@/core/reading';
import { FormDialog } from '@/design/controls/modal';
import { failureText } from '../api/failure-text';
import type { KbRevisionItem } from '../api/records';
import { useVersionContent } from '../history/use-version-content';
import { KbModalError } from '../kit';
import { KbMarkdown } from '../markdown/KbMarkdown';
import styles from './records.module.css';

/** Shows a changed file without a page of its own, in the version that the change created. */
export function VersionPreview({ item, onClose }: { item: KbRevisionItem; onClose: () => void }) {
  const { fileId, path, afterFileVersionId } = item;
  const reading = useVersionContent({ fileId, path, versionId: afterFileVersionId ?? '' });
  const { failure, retry } = reading;
  const data = loadedData(reading);
  return (
    <FormDialog
      visible
      onClose={onClose}
      title={data?.displayName || '历史版本'}
      width={760}
      maxBodyHeight={560}
      head={
        failure ? (
          <KbModalError text={failureText(failure, '读取历史版本失败')} onRetry={retry} />
        ) : (
          <p className={styles.state} role="status">
            {data ? `版本 ${data.versionNo} · 只读` : '正在读取历史版本…'}
          </p>
        )
      }
    >
      {data ? <KbMarkdown markdown={data.markdown} density="chat" /> : null}
    </FormDialog>
  );
}
