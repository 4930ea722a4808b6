/*
 * Shows one file in a drawer above the list. The outer component deals with the overlay: dialog
 * behavior, closing and passing wheel movement on to the list. The inner one lays out content,
 * actions and details, and leaves all actions on the file to `handlers`, so a change such as a new
 * favorite mark becomes visible when the caller passes an updated item.
 */
import { BookOpen, Check, Download, Link, Star, X } from 'lucide-react';
import { useState } from 'react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { Button, IconButton } from '@/design/controls/button';
import { Fact, Facts } from '@/design/screen';
import { OverlayPortal, useBackdropPress, useDialog } from '@/design/overlay';
import { formatFileSize } from '@/design/values/file-size';
import { fileLocationLabel, fileTypeLabel, formatAbsoluteTime, sourceLabel } from '../../kit/file-formats';
import { resolveFileActions, canFavorite, type FileHandlers } from '../file-actions';
import { statusPillOf } from '../file-display';
import { FileMenu } from '../list/FileTools';
import { FileSourceBadge, FileStatusPill, FileTypeIcon } from '../list/marks';
import { FileContent } from './FileContent';
import styles from './preview.module.css';

interface FilePreviewDrawerProps {
  item: FileLibraryItem;
  handlers: FileHandlers;
  onClose: () => void;
  /** Scrolls the list while the pointer is over the backdrop. */
  onWheel: (distance: number) => void;
}

/** The preview of a file with its content, actions and details. */
export function FilePreviewDrawer({ item, handlers, onClose, onWheel }: FilePreviewDrawerProps) {
  // `onClose` serves three ways out: dismissing the dialog, pressing the backdrop and the button
  // in the header.
  const dialog = useDialog({ name: '文件预览', onDismiss: onClose });
  const pressBackdrop = useBackdropPress(true, 320, onClose);
  // The backdrop is a sibling of the drawer, not its parent, so clicks and wheel events inside the
  // drawer do not bubble to it. The key on the body remounts it when another file is shown, which
  // closes an open menu and drops the loading and error state of the previous content.
  return (
    <OverlayPortal layer="sheet" fades>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles['backdrop']} onClick={pressBackdrop} onWheel={({ deltaY }) => onWheel(deltaY)} />
      <div {...dialog} className={styles['drawer']} data-testid="file-preview-drawer">
        <header>
          <h2>文件预览</h2>
          <IconButton Icon={X} label="关闭" onClick={onClose} />
        </header>
        <Body key={item.uid} item={item} handlers={handlers} />
      </div>
    </OverlayPortal>
  );
}

function Body({ item, handlers }: { item: FileLibraryItem; handlers: FileHandlers }) {
  // Set by the menu alone; unlike a table row, the drawer has no context menu handler.
  const [isMenuOpen, setMenuOpen] = useState(false);
  const { source, kb, capabilities, isFavorite } = item;
  // Gates the site, the collection status in the details and the note about read-only files. For
  // other sources those two facts show a dash, as they do when the value itself is missing. The
  // status pill near the top does not depend on it.
  const isFromKb = source === 'kb';
  // Missing capabilities count as no. The button is still pressable then and merely gets
  // `data-light`, so `handlers.reference` is also called for files that cannot be referenced and
  // has to cope with them. Downloading works the other way round: its button disappears only if
  // the capability is explicitly false.
  const canReference = capabilities?.reference === true;
  // Keeps two of the resolved actions, so an action with a new key will not appear here until it
  // is named in this filter. If neither applies to the file, the menu button is left out.
  const menuActions = resolveFileActions(item, handlers).filter(
    ({ key }) => key === 'chat' || key === 'delete',
  );
  // The blocked reason needs both a file that cannot be referenced and a text from the service. In
  // the last line `filter(Boolean)` removes a missing domain: a file from another source shows its
  // source label alone, without a dangling separator.
  return (
    <div className={styles['body']}>
      <div className={styles['name']}>
        <FileTypeIcon item={item} size={36} />
        <strong title={item.name}>{item.name}</strong>
      </div>
      <div className={styles['row']}>
        <FileSourceBadge source={source} />
        <FileStatusPill item={item} />
      </div>
      <div className={styles['surface']}>
        <FileContent item={item} />
      </div>
      <div className={styles['row']}>
        {source === 'report' ? (
          <Button Icon={BookOpen} onClick={() => handlers.openReport(item)}>
            整页阅读
          </Button>
        ) : null}
        {capabilities?.download === false ? null : (
          <Button Icon={Download} onClick={() => handlers.download(item)}>
            下载
          </Button>
        )}
        {canFavorite(item) ? (
          <Button
            Icon={Star}
            className={styles['star']}
            aria-pressed={isFavorite === true}
            onClick={() => handlers.toggleFavorite(item)}
          >
            {isFavorite ? '已收藏' : '收藏'}
          </Button>
        ) : null}
        <Button
          tone="primary"
          Icon={Link}
          className={styles['reference']}
          data-light={canReference ? undefined : true}
          onClick={() => handlers.reference(item)}
        >
          引用到对话
        </Button>
        {menuActions.length ? (
          <FileMenu item={item} actions={menuActions} open={isMenuOpen} onOpenChange={setMenuOpen} />
        ) : null}
      </div>
      {!canReference && capabilities?.referenceBlockedReason ? (
        <p className={styles['blocked']}>{capabilities.referenceBlockedReason}</p>
      ) : null}
      <section>
        <h3>文件信息</h3>
        <Facts>
          <Fact label="来源">{sourceLabel(source)}</Fact>
          <Fact label="来源站点">{(isFromKb && kb?.domain) || '—'}</Fact>
          <Fact label="位置">{fileLocationLabel(item)}</Fact>
          <Fact label="文件类型">{fileTypeLabel(item)}</Fact>
          <Fact label="文件大小">{formatFileSize(item.sizeBytes)}</Fact>
          <Fact label="更新时间">{formatAbsoluteTime(item.updatedAt)}</Fact>
          <Fact label="收录状态">{(isFromKb && statusPillOf(item)?.label) || '—'}</Fact>
        </Facts>
      </section>
      {isFromKb ? (
        <p className={styles['note']}>
          <Check size={16} aria-hidden />
          <span>
            <strong>档案文件为只读</strong>
            可预览、引用，不提供删除、重命名、移动或编辑。
          </span>
        </p>
      ) : null}
      <small>{`出处：${[sourceLabel(source), isFromKb && kb?.domain].filter(Boolean).join(' · ')}`}</small>
    </div>
  );
}
