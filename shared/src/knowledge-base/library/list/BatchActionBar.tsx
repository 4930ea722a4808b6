import { ArrowUpRight, Download, Star } from 'lucide-react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { Button } from '@/design/controls/button';
import { formatFileSize } from '@/design/values/file-size';
import { sourceLabel } from '../../kit/file-formats';
import { FILE_SELECTION_LIMIT } from '../selection';
import { blockedReasonOf } from '../use-references';
import styles from './batch-action-bar.module.css';

interface BatchActionBarProps {
  items: readonly FileLibraryItem[];
  /** Names of the running operations of `useFileOperations`. */
  busy: ReadonlySet<string>;
  /** Message about the selection limit. */
  notice: string | null;
  onNoticeClose: () => void;
  onClear: () => void;
  onDownload: () => void;
  onFavorite: () => void;
  onReference: () => void;
}

const SOURCES = ['kb', 'report', 'attachment', 'other'] as const;
const sourceSummary = (items: readonly FileLibraryItem[]): string =>
  SOURCES.map(
    (source) => [sourceLabel(source), items.filter((item) => item.source === source).length] as const,
  )
    .filter(([, count]) => count)
    .map(([label, count]) => `${label} ${count}`)
    .join(' · ');

/** The actions for the selected files. */
export function BatchActionBar(props: BatchActionBarProps) {
  const { items, busy, notice, onNoticeClose, onClear, onDownload, onFavorite, onReference } = props;
  const count = items.length;
  const size = items.reduce((sum, { sizeBytes }) => sum + (sizeBytes ?? 0), 0);
  const blocked = blockedReasonOf(items);
  return (
    <section className={styles['bar']} aria-label="已选文件">
      <strong>{`已选 ${count} 项`}</strong>
      <small>
        <span>{sourceSummary(items)}</span>
        <span>{`累计 ${formatFileSize(size)}`}</span>
      </small>
      <p role="status" data-warning={notice !== null || undefined}>
        {notice ?? blocked ?? '批量引用可混合选择企业档案里的文件与报告'}
        {notice ? (
          <Button size="small" onClick={onNoticeClose}>
            知道了
          </Button>
        ) : null}
      </p>
      <Button tone="quiet" onClick={onClear}>
        取消选择
      </Button>
      <Button
        Icon={Download}
        disabled={busy.has('download all')}
        aria-label={`批量下载已选的 ${count} 个文件`}
        onClick={onDownload}
      >
        批量下载
      </Button>
      <Button
        Icon={Star}
        disabled={busy.has('favorite all')}
        aria-label={`收藏已选的 ${count} 个文件`}
        onClick={onFavorite}
      >
        收藏
      </Button>
      <Button
        tone="primary"
        Icon={ArrowUpRight}
        className={blocked ? styles['light'] : undefined}
        aria-label={`批量引用 ${count} 个文件到对话`}
        onClick={onReference}
      >
        引用到对话
      </Button>
      <small>{`单次最多 ${FILE_SELECTION_LIMIT} 个`}</small>
    </section>
  );
}
