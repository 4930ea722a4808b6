/*
 * A dialog that asks in which chat the chosen files are to be referenced. The caller owns the
 * files and changes them through `onAdd` and `onRemove`; the dialog owns just the id of the
 * selected chat. On each render that id is looked up in the recent chats to form the target, which
 * goes to `onConfirm` when the primary button is pressed.
 */
import { useState, type ReactNode } from 'react';
import { getRecentChats } from '@/conversation/library/recent-chats';
import type { FileLibraryItem } from '@/conversation/library/types';
import { loadedData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { LoadFailure } from '@/design/controls/loading';
import { DialogCancel, GeneralModal } from '@/design/controls/modal';
import { formatRelativeTime } from '@/platform/time';
import type { FileReferenceTarget } from '../use-references';
import { AddFiles } from './AddFiles';
import { ReferencedFiles } from './ReferencedFiles';
import styles from './picker.module.css';

interface ReferenceTargetPickerProps {
  items: readonly FileLibraryItem[];
  /** Maximum number of files per message. */
  limit: number;
  onAdd: (item: FileLibraryItem) => void;
  onRemove: (uid: string) => void;
  onClose: () => void;
  /**
   * Receives the target alone: the caller already has the files.
   */
  onConfirm: (target: FileReferenceTarget) => void;
}

/** Selects the chat in which the files are referenced. */
export function ReferenceTargetPicker(props: ReferenceTargetPickerProps) {
  const { items, limit, onAdd, onRemove, onClose, onConfirm } = props;
  // Null stands for a new chat, the initial choice. The id is held as a string, so the lookup and
  // the target both convert the chat's id with `String`.
  const [selectedId, setSelectedId] = useState<string | null>(null);
  // A failed reading does not block the dialog: the new chat stays selectable and the primary
  // button stays enabled.
  const reading = useReading(['recent chats'], () => getRecentChats());
  const { failure, isLoading, retry } = reading;
  const chats = loadedData(reading);
  // Ignores a selected chat that has been deleted meanwhile.
  const chat = chats?.find(({ id }) => String(id) === selectedId);
  // Built from the chat that was found, not from `selectedId`. An id that is no longer in the list
  // falls back to a new chat, and since the checked radio and the text in the footer use the same
  // `chat`, what is shown is what gets confirmed.
  const target: FileReferenceTarget = chat
    ? { kind: 'existing', chatId: String(chat.id), name: chat.name }
    : { kind: 'new' };
  // Before any data `chats?.length` is undefined and not 0, so the text for an empty list needs a
  // list that was really read. With chats present and no loading this is false, and no paragraph
  // is drawn.
  const note = isLoading ? '加载中...' : chats?.length === 0 && '还没有其他对话';
  // A failure takes precedence over the note and hides the chats. A `fileCount` of null omits the
  // count, whereas 0 is displayed as a count.
  return (
    <GeneralModal
      visible
      onClose={onClose}
      width={660}
      height="min(624px, 100dvh - 48px)"
      borderRadius={16}
      title="引用文件到对话"
      description="引用不会复制文件，也不会重复上传。"
      formContent={
        <div className={styles['body']}>
          <ReferencedFiles items={items} limit={limit} onRemove={onRemove} />
          <AddFiles items={items} limit={limit} onAdd={onAdd} />
          <ControlGroup role="radiogroup" label="引用到" className={styles['targets']}>
            <h3>引用到</h3>
            <Target isChosen={!chat} isMain onChoose={() => setSelectedId(null)}>
              <strong>新对话</strong>
              <small>推荐：用引用文件开启一段新对话</small>
              <em>推荐</em>
            </Target>
            <h3>最近对话</h3>
            {failure ? (
              <LoadFailure text="最近对话暂时读取失败，可选择「新对话」继续" onRetry={retry} />
            ) : note ? (
              <p>{note}</p>
            ) : null}
            {failure
              ? null
              : chats?.map(({ id, name, updatedAt, fileCount }) => (
                  <Target key={id} isChosen={chat?.id === id} onChoose={() => setSelectedId(String(id))}>
                    <strong>{name}</strong>
                    <small>{formatRelativeTime(updatedAt)}</small>
                    {fileCount === null ? null : <span>{`${fileCount} 个文件`}</span>}
                  </Target>
                ))}
          </ControlGroup>
          <p className={styles['tip']}>{`支持解析的文件才能引用；单条消息最多引用 ${limit} 个文件。`}</p>
        </div>
      }
      actions={
        <>
          <span className={styles['chosenTarget']}>{`引用到：${chat?.name ?? '新对话'}`}</span>
          <DialogCancel />
          <Button tone="primary" onClick={() => onConfirm(target)}>
            引用
          </Button>
        </>
      }
    />
  );
}

interface TargetProps {
  isChosen: boolean;
  isMain?: boolean;
  onChoose: () => void;
  children: ReactNode;
}
/**
 * Holds no state: the mark comes from `isChosen`. Pressing the chosen entry again sets the same id
 * and does not clear the choice.
 */
const Target = ({ isChosen, isMain, onChoose, children }: TargetProps) => (
  <button
    type="button"
    role="radio"
    aria-checked={isChosen}
    className={styles['target']}
    data-main={isMain}
    onClick={onChoose}
  >
    {isMain ? <i /> : null}
    {children}
  </button>
);
