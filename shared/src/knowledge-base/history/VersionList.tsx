import { loadedData, type Reading } from '@/core/reading';
import { ControlGroup } from '@/design/controls/group';
import { FormDialog } from '@/design/controls/modal';
import { failureText } from '../api/failure-text';
import type { KbFileVersion } from '../api/records';
import { KbBadge, KbButton, KbModalError } from '../kit';
import styles from './history.module.css';
import { formatSize, formatVersionTime } from './version-texts';

interface VersionListProps {
  versions: Reading<{ versions: KbFileVersion[] }>;
  /** Why the last restore failed. */
  error: string | null;
  onClose: () => void;
  onCompare: (version: KbFileVersion) => void;
  onRestore: (version: KbFileVersion) => void;
}

/** The dialog with all versions of a page. */
export function VersionList({ versions, error, onClose, ...row }: VersionListProps) {
  const { failure, isLoading } = versions;
  const data = loadedData(versions);
  // After a failed reload an old list could mark the wrong version as current.
  const list = failure ? [] : (data?.versions ?? []);
  const problem = error ?? (failure && failureText(failure, '读取版本历史失败'));
  return (
    <FormDialog
      visible
      onClose={onClose}
      title="文件版本历史"
      width={620}
      maxBodyHeight={360}
      head={
        <>
          <p className={styles['hint']}>最多保留 50 个内容版本。查看内容变化后，可以选择回退到历史版本。</p>
          {problem ? <KbModalError text={problem} onRetry={failure ? versions.retry : undefined} /> : null}
        </>
      }
      foot={<KbButton label="关闭" variant="ghost" onPress={onClose} />}
    >
      {isLoading ? (
        <p className={styles['state']} role="status">
          正在读取版本…
        </p>
      ) : null}
      {!isLoading && !problem && !list.length ? (
        <p className={styles['state']}>这页还没有可恢复的历史版本。</p>
      ) : null}
      <ControlGroup role="group" label="版本">
        <ul className={styles['versions']}>
          {list.map((version) => (
            <Version key={version.id} version={version} {...row} />
          ))}
        </ul>
      </ControlGroup>
    </FormDialog>
  );
}

function Version({
  version,
  onCompare,
  onRestore,
}: Pick<VersionListProps, 'onCompare' | 'onRestore'> & { version: KbFileVersion }) {
  const { versionNo, createdAt, size, current, isTombstone } = version;
  const state = isTombstone ? '删除记录' : current ? '当前版本' : '';
  return (
    <li aria-label={`版本 ${versionNo}`}>
      <div>
        <strong>版本 {versionNo}</strong>
        <small>{[formatVersionTime(createdAt), state, formatSize(size)].filter(Boolean).join(' · ')}</small>
      </div>
      {isTombstone ? (
        <small>已删除</small>
      ) : current ? (
        <KbBadge label="当前版本" tone="brand" />
      ) : (
        <>
          <small className={styles['versionHint']}>查看这个版本与当前内容的区别，确认后再回退。</small>
          <KbButton small label="查看内容变化" onPress={() => onCompare(version)} />
          <KbButton small variant="primary" label="回退到此版本" onPress={() => onRestore(version)} />
        </>
      )}
    </li>
  );
}
