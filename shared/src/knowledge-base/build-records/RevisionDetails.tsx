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

/** The pages and documents that a build has changed. */
export function RevisionDetails({ revision, ...opens }: PageOpeners & { revision: KbRevision }) {
  const [isOpen, setIsOpen] = useState(false);
  const [previewed, setPreviewed] = useState<KbRevisionItem | null>(null);
  const items = visibleRevisionItems(revision);
  if (!items.length) return null;

  const openerOf = (item: KbRevisionItem) => {
    const target = revisionItemTarget(item);
    if (target?.kind === 'page') return () => opens.onOpenPage(target.path);
    if (target) return () => opens.onOpenDeliverable(target.slug);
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
              <FileName name={revisionItemTitle(item)} open={openerOf(item)} />
              <small>{[itemActionLabel(item), revisionVersionText(item)].filter(Boolean).join(' · ')}</small>
            </li>
          ))}
        </ul>
      ) : null}
      {previewed ? <VersionPreview item={previewed} onClose={() => setPreviewed(null)} /> : null}
    </div>
  );
}
