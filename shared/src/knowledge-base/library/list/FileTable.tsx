/*
 * Draws the files as an ARIA table built from plain elements: a header row with the select-all
 * checkbox, then a memoized row for each item. Selection, active file and handlers come from the
 * caller; a row itself keeps just whether its menu is open. A click on a row opens the file unless
 * it hit a control, and a right click opens the same menu as the button in the last cell. The
 * header and the rows all carry `data-entry`, the mark by which the key hook finds them.
 */
import { memo, useRef, useState } from 'react';
import { Checkbox } from '@/design/controls/checkbox';
import { TipArea } from '@/design/controls/tooltip';
import { isPressOnControl } from '@/design/screen/row-press';
import { formatFileSize } from '@/design/values/file-size';
import { formatRelativeTime, useTimeText } from '@/platform/time';
import { fileLocationLabel, fileMetaLine } from '../../kit/file-formats';
import { resolveFileActions, canFavorite } from '../file-actions';
import { isAllSelected } from '../selection';
import { FileMenu, StarButton } from './FileTools';
import { FileSourceBadge, FileStatusPill, FileTypeIcon } from './marks';
import type { FileEntriesProps, FileEntryProps } from './props';
import styles from './table.module.css';
import { useEntryKeys } from './use-entry-keys';

interface FileTableProps extends FileEntriesProps {
  /**
   * Gets no argument, so the owner has to work out from its own selection whether to select or to
   * deselect.
   */
  onToggleSelectAll: () => void;
}

/** Shows the files as a table. Narrow windows show fewer columns; name, status and actions always stay. */
export function FileTable({
  items,
  selected,
  activeUid,
  handlers,
  onToggleSelect,
  onToggleSelectAll,
}: FileTableProps) {
  // The key hook queries this element at the time of a key press, so rows that appear later need
  // no registration.
  const table = useRef<HTMLDivElement>(null);
  const keys = useEntryKeys(table);
  // Decides the three states of the header checkbox. If this is false, a selection of 3 gives
  // 'mixed' and a selection of 0 gives false. The size covers the whole set, so a selected uid
  // that is not in `items` also leads to 'mixed'.
  const isAll = isAllSelected(selected, items);
  // The header counts as an entry for the arrow keys: going up from the first row reaches the
  // select-all checkbox, because the header has no open button, star or menu to match.
  return (
    <div className={styles['frame']}>
      <div ref={table} role="table" aria-label="文件" className={styles['table']} {...keys}>
        <div role="row" className={styles['row']} data-head data-entry>
          <span role="columnheader">
            <Checkbox
              hidesLabel
              label={isAll ? '取消全选本页' : '全选本页'}
              checked={isAll || (selected.size > 0 && 'mixed')}
              onChange={onToggleSelectAll}
            />
          </span>
          <span role="columnheader">名称</span>
          <span role="columnheader" data-column="source">
            来源
          </span>
          <span role="columnheader" data-column="location">
            位置
          </span>
          <span role="columnheader" data-column="size">
            大小
          </span>
          <span role="columnheader" data-column="updated">
            更新时间
          </span>
          <span role="columnheader" data-column="status">
            状态
          </span>
          <span role="columnheader" data-column="actions">
            操作
          </span>
        </div>
        <TipArea delay={300} isPale>
          {items.map((item) => (
            <FileRow
              key={item.uid}
              {...{ item, handlers, onToggleSelect }}
              isSelected={selected.has(item.uid)}
              isActive={item.uid === activeUid}
            />
          ))}
        </TipArea>
      </div>
    </div>
  );
}

/**
 * The memo compares props shallowly. Rows get two booleans instead of the set and the active uid,
 * so a changed selection redraws just the rows whose flag changed. This holds as long as the
 * caller keeps `handlers`, `onToggleSelect` and the unchanged item objects identical between
 * renders.
 */
const FileRow = memo(function FileRow(props: FileEntryProps) {
  const { item, isSelected, isActive, handlers, onToggleSelect } = props;
  // Lives in the row and not in the menu, because both the menu's button and the row's context
  // menu event set it.
  const [isMenuOpen, setMenuOpen] = useState(false);
  // An empty list leaves out the menu button altogether.
  const actions = resolveFileActions(item, handlers);
  const { name } = item;
  const updated = useTimeText(() => formatRelativeTime(item.updatedAt));
  // `isPressOnControl` must not count the name button as a control, or pressing it would open
  // nothing. `data-active` turns false into undefined, so the attribute is absent on inactive rows
  // and a style can test for its mere presence.
  return (
    // The button in the row does the same by keyboard.
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events
    <div
      role="row"
      className={styles['row']}
      data-entry
      data-active={isActive || undefined}
      onClick={(event) => (isPressOnControl(event) ? undefined : handlers.open(item))}
      onContextMenu={(event) => {
        // Suppresses the browser's own context menu, even for a file without actions.
        event.preventDefault();
        // Without actions the state must stay false: a stored true would make the menu pop open by
        // itself once the file gains an action.
        setMenuOpen(actions.length > 0);
      }}
    >
      <span role="cell">
        <Checkbox
          hidesLabel
          label={`${isSelected ? '取消选择' : '选择'} ${name}`}
          checked={isSelected}
          onChange={() => onToggleSelect(item.uid)}
        />
      </span>
      <span role="cell">
        {/* Without a handler of its own: the click reaches the row. */}
        <button type="button" className={styles['open']} data-opens-row aria-label={`打开预览 ${name}`}>
          <FileTypeIcon item={item} />
          <span>
            <strong title={name}>{name}</strong>
            <small>{fileMetaLine(item)}</small>
          </span>
        </button>
      </span>
      <span role="cell" data-column="source">
        <FileSourceBadge source={item.source} />
      </span>
      <span role="cell" data-column="location" title={fileLocationLabel(item)}>
        {fileLocationLabel(item)}
      </span>
      <span role="cell" data-column="size">
        {formatFileSize(item.sizeBytes)}
      </span>
      <span role="cell" data-column="updated">
        {updated}
      </span>
      <span role="cell" data-column="status">
        <FileStatusPill item={item} />
      </span>
      <span role="cell" data-column="actions">
        {canFavorite(item) ? <StarButton item={item} onPress={handlers.toggleFavorite} /> : null}
        {actions.length ? (
          <FileMenu item={item} actions={actions} open={isMenuOpen} onOpenChange={setMenuOpen} />
        ) : null}
      </span>
    </div>
  );
});
