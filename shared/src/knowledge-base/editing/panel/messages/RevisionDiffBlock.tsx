import { useMemo, useState } from 'react';
import { optionalData, useReading } from '@/core/reading';
import { getKnowledgeBaseVersionDiff } from '../../../api/client';
import { KbBadge, KbIcon } from '../../../kit';
import { KbMarkdown } from '../../../markdown/KbMarkdown';
import { contentChangesOf, parseEditChanges, type ChangedFile } from '../../rows/changes';
import type { CommitRow } from '../../rows/row';
import styles from './changes.module.css';

const KIND_LABELS = { added: '新增', modified: '修改', deleted: '删除' } as const;
const isDocument = ({ path }: ChangedFile): boolean => path.startsWith('/deliverables/');
const nameOf = (file: ChangedFile): string =>
  file.displayName ?? (isDocument(file) ? '未命名业务档案' : '未命名页面');

type SavedChangesProps = Pick<CommitRow, 'revisionId' | 'changes' | 'pageCount'>;

/** The changes that a turn has saved. */
export const RevisionDiffBlock = ({ revisionId, ...props }: SavedChangesProps) =>
  revisionId ? <LoadedDiffBlock revisionId={revisionId} {...props} /> : <EditDiffBlock {...props} />;

/** Loads the full changes; the conversation contains only a part. */
function LoadedDiffBlock({ revisionId, changes, pageCount }: SavedChangesProps & { revisionId: string }) {
  const data = optionalData(
    useReading(['knowledge base', 'changes', revisionId], () => getKnowledgeBaseVersionDiff(revisionId), {
      freshForMs: Infinity,
    }),
  );
  return <EditDiffBlock changes={data ?? changes} pageCount={pageCount} />;
}

/** Lists the changed files; each can be expanded. */
function EditDiffBlock({ changes, pageCount }: Pick<CommitRow, 'changes' | 'pageCount'>) {
  const files = useMemo(() => parseEditChanges(changes), [changes]);
  const [open, setOpen] = useState<string | null>(null);
  if (!files.length)
    return pageCount > 0 ? (
      <p className={styles.hint}>本次共处理 {pageCount} 个页面，暂时无法查看文件变化明细。</p>
    ) : null;
  return (
    <div className={styles.changes}>
      <p className={styles.head}>
        <span aria-hidden>✓</span> 已更新 {files.length} 个文件 <KbBadge tone="brand" label="已生效" />
      </p>
      <p className={styles.hint}>点击文件可查看具体变化</p>
      {pageCount > files.length ? (
        <p className={styles.hint}>
          本次共处理 {pageCount} 个页面，当前记录仅能展示 {files.length} 个文件的内容变化。
        </p>
      ) : null}
      {files.map((file) => (
        <File
          key={file.path}
          file={file}
          isOpen={open === file.path}
          onToggle={() => setOpen(open === file.path ? null : file.path)}
        />
      ))}
    </div>
  );
}

/** Why no passages are shown; null if they are. */
function hintOf({ rewrite, kind }: ChangedFile, passageCount: number): string | null {
  if (rewrite) return '这一页的内容经过整体调整，请打开页面查看完整内容。';
  if (passageCount) return null;
  return kind === 'deleted' ? '这一页已删除。' : '暂时无法查看这份文件的内容变化。';
}

interface FileProps {
  file: ChangedFile;
  isOpen: boolean;
  onToggle: () => void;
}
function File({ file, isOpen, onToggle }: FileProps) {
  const passages = useMemo(() => contentChangesOf(file.diff), [file.diff]);
  const name = nameOf(file);
  const hint = hintOf(file, passages.length);
  return (
    <section className={styles.file}>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-label={`${isOpen ? '收起' : '展开'}${name}的内容变化`}
        onClick={onToggle}
      >
        <KbBadge label={KIND_LABELS[file.kind]} />
        <span className="sw-one-line">{name}</span>
        <KbIcon name="chevron-down" size={16} />
        <small>
          {isDocument(file) ? '业务档案' : '知识目录'}
          {file.rewrite ? ' · 内容整体调整' : null}
          {!file.rewrite && passages.length ? ` · ${passages.length} 处内容变化` : null}
        </small>
      </button>
      {isOpen ? (
        <div className={styles.passages}>
          {hint ? (
            <p className={styles.hint}>{hint}</p>
          ) : (
            passages.map((passage, index) => (
              // The diff is immutable, so indexes are stable keys.
              <div key={index}>
                <Side label="修改前" markdown={passage.before} />
                <Side label="修改后" markdown={passage.after} isNew />
              </div>
            ))
          )}
          {file.truncated ? <p className={styles.hint}>内容较长，仅展示部分变化。</p> : null}
        </div>
      ) : null}
    </section>
  );
}

const Side = ({ label, markdown, isNew }: { label: string; markdown: string; isNew?: boolean }) =>
  markdown ? (
    <div className={styles.side} data-new={isNew || undefined}>
      <small>{label}</small>
      <KbMarkdown markdown={markdown} density="chat" />
    </div>
  ) : null;
