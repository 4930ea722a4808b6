import { ArrowUpRight } from 'lucide-react';
import { memo, useRef, useState } from 'react';
import { IconButton } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { useNearView } from '@/design/controls/scroll';
import { TipArea } from '@/design/controls/tooltip';
import { isPressOnControl } from '@/design/screen/row-press';
import type { FileLibraryItem } from '@/conversation/library/types';
import { formatRelativeTime, useTimeText } from '@/platform/time';
import { fileLocationLabel, fileMetaLine } from '../../kit/file-formats';
import { resolveFileActions, canFavorite } from '../file-actions';
import { isImage } from '../file-display';
import { useFileThumb } from '../thumbnails';
import { StarButton } from './FileTools';
import styles from './grid.module.css';
import { FileSourceBadge, FileStatusPill, FileTypeIcon } from './marks';
import type { FileEntriesProps, FileEntryProps } from './props';
import { useEntryKeys } from './use-entry-keys';

/** Shows the files as cards with thumbnails. */
export function FileGrid({ items, selected, activeUid, handlers, onToggleSelect }: FileEntriesProps) {
  const grid = useRef<HTMLUListElement>(null);
  const keys = useEntryKeys(grid);
  return (
    <TipArea delay={300} isPale>
      {/* The cards' controls take the focus; the list only handles arrow keys. */}
      <ul ref={grid} className={styles['grid']} aria-label="文件" {...keys}>
        {items.map((item) => (
          <FileCard
            key={item.uid}
            {...{ item, handlers, onToggleSelect }}
            isSelected={selected.has(item.uid)}
            isActive={item.uid === activeUid}
          />
        ))}
      </ul>
    </TipArea>
  );
}

const FileCard = memo(function FileCard(props: FileEntryProps) {
  const { item, isSelected, isActive, handlers, onToggleSelect } = props;
  const { name } = item;
  const location = fileLocationLabel(item);
  const updated = useTimeText(() => formatRelativeTime(item.updatedAt));
  return (
    // The button in the card does the same by keyboard.
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-noninteractive-element-interactions
    <li
      className={styles['card']}
      data-entry
      data-chosen={isSelected || isActive || undefined}
      onClick={(event) => (isPressOnControl(event) ? undefined : handlers.open(item))}
    >
      <Checkbox
        hidesLabel
        className={styles['tick']}
        label={`${isSelected ? '取消选择' : '选择'} ${name}`}
        checked={isSelected}
        onChange={() => onToggleSelect(item.uid)}
      />
      <GridThumb item={item} />
      <div className={styles['text']}>
        {/* Without a handler of its own: the click reaches the card. */}
        <button
          type="button"
          className={styles['name']}
          data-opens-row
          aria-label={`打开预览 ${name}`}
          title={name}
        >
          {name}
        </button>
        <span className={styles['marks']}>
          <FileSourceBadge source={item.source} compact />
          <FileStatusPill item={item} />
        </span>
        <span className={styles['facts']}>
          <span>{[fileMetaLine(item), location !== '—' && location].filter(Boolean).join(' · ')}</span>
          <time>{updated}</time>
        </span>
        <span className={styles['tools']}>
          <IconButton
            Icon={ArrowUpRight}
            label={`打开预览 ${name}`}
            tip="打开预览"
            onClick={() => handlers.open(item)}
          />
          {resolveFileActions(item, handlers).map(({ key, label, Icon, isDanger, run }) => (
            <IconButton
              key={key}
              Icon={Icon}
              label={`${label} ${name}`}
              tip={label}
              data-danger={isDanger}
              onClick={run}
            />
          ))}
          <i />
          {canFavorite(item) ? <StarButton item={item} onPress={handlers.toggleFavorite} /> : null}
        </span>
      </div>
    </li>
  );
});

/** Thumbnails are loaded this many pixels before they become visible. */
const PRELOAD_DISTANCE = 240;

function GridThumb({ item }: { item: FileLibraryItem }) {
  const box = useRef<HTMLSpanElement>(null);
  const isNear = useNearView(box, PRELOAD_DISTANCE);
  const { src, isLoading } = useFileThumb(item, isNear && isImage(item));
  /** Browsers cannot show every image format, for example the photos of some phones. */
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  return (
    <span ref={box} className={styles['thumbnail']} data-loading={isLoading || undefined}>
      {src && src !== failedSrc ? (
        <img src={src} alt={item.name} onError={() => setFailedSrc(src)} />
      ) : (
        <FileTypeIcon item={item} size={48} />
      )}
    </span>
  );
}
