import { ControlGroup } from '@/design/controls/group';
import { FormDialog } from '@/design/controls/modal';
import type { KbRevision, KbRevisionItem } from '../api/records';
import { KbBadge, KbButton, KbModalError } from '../kit';
import type { PageOpeners } from '../view/navigate';
import { FileName, FilesToggle } from './FileLinks';
import {
  itemActionLabel,
  itemActionTone,
  KIND_LABELS,
  revisionFacts,
  revisionItemKind,
  revisionItemTarget,
  revisionItemTitle,
  revisionSummaryText,
  revisionVersionText,
  unavailableReason,
  visibleRevisionItems,
} from './revision-texts';
import styles from './revisions.module.css';
import type { RevisionList } from './use-revisions';

interface RevisionDialogProps extends PageOpeners {
  revisions: RevisionList;
  /** Why the last restore failed. */
  error: string | null;
  /** Revisions with their files expanded. */
  expanded: ReadonlySet<string>;
  onToggleFiles: (id: string) => void;
  onClose: () => void;
  onRestore: (revision: KbRevision) => void;
}

/** Lists the revisions of the knowledge base, which can be restored. */
export function RevisionDialog(props: RevisionDialogProps) {
  const { revisions, error, expanded, onToggleFiles, onClose, onRestore, onOpenPage, onOpenDeliverable } =
    props;
  const { items, hasMore, isLoading, isLoadingMore, loadMore } = revisions;
  const problem = error ?? revisions.problem;
  const open = (item: KbRevisionItem) => {
    const target = revisionItemTarget(item);
    if (!target) return;
    onClose();
    if (target.kind === 'page') onOpenPage(target.path);
    else onOpenDeliverable(target.slug);
  };
  return (
    <FormDialog
      visible
      onClose={onClose}
      title="档案版本历史"
      width={760}
      maxBodyHeight={560}
      head={
        <div className={styles['head']}>
          <p>选择一个时间点，查看该次整理涉及的页面和业务档案。</p>
          <section>
            <strong>回退影响</strong>
            <p>页面和业务档案会切换到所选版本；图片及原始资料保持当前状态。恢复后会生成一条新的整理记录。</p>
          </section>
          {problem ? (
            <KbModalError text={problem} onRetry={revisions.hasFailed ? revisions.retry : undefined} />
          ) : null}
        </div>
      }
      foot={<KbButton label="关闭" variant="ghost" onPress={onClose} />}
    >
      {isLoading ? (
        <p className={styles['state']} role="status">
          正在读取版本…
        </p>
      ) : null}
      {!isLoading && !problem && !items.length ? <p className={styles['state']}>还没有档案版本。</p> : null}
      <ControlGroup role="group" label="档案版本">
        <ol className={styles['revisions']}>
          {items.map((revision, index) => (
            <Revision
              key={revision.id}
              revision={revision}
              isCurrent={index === 0}
              isOpen={expanded.has(revision.id)}
              onToggleFiles={onToggleFiles}
              onRestore={onRestore}
              onOpen={open}
            />
          ))}
        </ol>
      </ControlGroup>
      {hasMore ? (
        <div className={styles['more']}>
          <KbButton
            small
            variant="ghost"
            label="加载更多"
            loading={isLoadingMore}
            loadingLabel="加载中…"
            onPress={loadMore}
          />
        </div>
      ) : null}
    </FormDialog>
  );
}

interface RevisionProps {
  revision: KbRevision;
  isCurrent: boolean;
  isOpen: boolean;
  onToggleFiles: (id: string) => void;
  onRestore: (revision: KbRevision) => void;
  onOpen: (item: KbRevisionItem) => void;
}
function Revision({ revision, isCurrent, isOpen, onToggleFiles, onRestore, onOpen }: RevisionProps) {
  const { kind, restorable } = revision;
  const summary = revisionSummaryText(revision.summary);
  const reason = unavailableReason(revision);
  const files = visibleRevisionItems(revision);
  return (
    <li data-current={isCurrent || undefined}>
      <header>
        <div>
          <strong>
            {KIND_LABELS[kind ?? ''] ?? kind}
            {isCurrent ? <KbBadge label="当前版本" tone="brand" /> : null}
          </strong>
          <small>{revisionFacts(revision)}</small>
          {summary ? <p>{summary}</p> : null}
        </div>
        {reason ? <small>{reason}</small> : null}
        {isCurrent ? null : (
          <KbButton
            small
            style={{ width: 112 }}
            label="回退到此版本"
            disabled={!restorable}
            onPress={() => onRestore(revision)}
          />
        )}
      </header>
      {files.length ? (
        <FilesToggle isOpen={isOpen} onToggle={() => onToggleFiles(revision.id)}>
          {isOpen ? '收起文件变更' : '查看文件变更'}
        </FilesToggle>
      ) : null}
      {isOpen ? <Files files={files} onOpen={onOpen} /> : null}
    </li>
  );
}

const Files = ({ files, onOpen }: { files: KbRevisionItem[] } & Pick<RevisionProps, 'onOpen'>) => (
  <section className={styles['files']} aria-label="文件变更">
    <h3>
      文件变更 <small>{files.length} 项</small>
    </h3>
    <ul>
      {files.map((item) => {
        const versions = revisionVersionText(item);
        return (
          <li key={item.path}>
            <KbBadge label={itemActionLabel(item)} tone={itemActionTone(item)} />
            <div>
              <FileName
                name={revisionItemTitle(item)}
                open={revisionItemTarget(item) ? () => onOpen(item) : undefined}
              />
              <small>{revisionItemKind(item.path)}</small>
            </div>
            {versions ? <KbBadge label={versions} /> : null}
          </li>
        );
      })}
    </ul>
  </section>
);
