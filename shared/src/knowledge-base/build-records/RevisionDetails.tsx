import { useState } from 'react';
import type { KbRevision, KbRevisionItem } from '../api/records';
import { FileName, FilesToggle } from '../history/FileLinks';
import {
  itemActionLabel,
  revisionItemTarget,
  revisionItemTitle,
  revisionVersionText,
  visibleRevisionItems,
} from '../history/revision-texts';
import type { PageOpeners } from '../view/navigate';
import styles from './records.module.css';
import { VersionPreview } from './VersionPreview';

/** The files that a build or another task has changed, collapsed by default. */
export function RevisionDetails({ revision, ...openers }: PageOpeners & { revision: KbRevision }) {
  const [isOpen, setIsOpen] = useState(false);
  const [previewed, setPreviewed] = useState<KbRevisionItem | null>(null);
  const items = visibleRevisionItems(revision);
  if (!items.length) return null;

  const openActionOf = (item: KbRevisionItem) => {
    const target = revisionItemTarget(item);
    if (target?.kind === 'page') return () => openers.onOpenPage(target.path);
    if (target) return () => openers.onOpenDeliverable(target.slug);
    return item.afterFileVersionId && !item.isTombstone ? () => setPreviewed(item) : undefined;
  };
  return (
    <div className={styles.files}>
      <FilesToggle isOpen={isOpen} onToggle={() => setIsOpen(!isOpen)}>
        {items.length} 个文件变更 · {isOpen ? '收起明细' : '展开明细'}
      </FilesToggle>
      {isOpen ? (
        <ul>
          {items.map((item) => (
            <li key={item.path}>
              <FileName name={revisionItemTitle(item)} open={openActionOf(item)} />
              <small>{[itemActionLabel(item), revisionVersionText(item)].filter(Boolean).join(' · ')}</small>
            </li>
          ))}
        </ul>
      ) : null}
      {previewed ? <VersionPreview item={previewed} onClose={() => setPreviewed(null)} /> : null}
    </div>
  );
}
