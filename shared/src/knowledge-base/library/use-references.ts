import { useState } from 'react';
import { setPendingFileReferences } from '@/conversation/library/file-reference-draft';
import { toReferencePayload } from '@/conversation/library/reference-of';
import type { FileLibraryItem } from '@/conversation/library/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Where files go: into a new chat, or one that is there. */
export type FileReferenceTarget = { kind: 'new' } | { kind: 'existing'; chatId: string; name: string };

const isAble = ({ capabilities }: FileLibraryItem) => capabilities?.reference === true;
const NONE_ABLE = '所选文件都暂不可引用到对话';

/** The way of files from the library into a chat: chosen here, shown above its composer, sent there. */
export function useReferences(limit: number, onToast: (text: string) => void, onDone: () => void) {
  const [items, setItems] = useState<readonly FileLibraryItem[] | null>(null);
  const refuse = ({ capabilities }: FileLibraryItem) =>
    onToast(capabilities?.referenceBlockedReason || '该文件暂不能引用到对话');

  return {
    /** Those about to be referenced; null while nobody chooses where to. */
    items,
    close: () => setItems(null),
    refer: (item: FileLibraryItem) => (isAble(item) ? setItems([item]) : refuse(item)),
    referAll(selected: readonly FileLibraryItem[]) {
      const able = selected.filter(isAble);
      if (!able.length) return onToast(NONE_ABLE);
      const skipped = selected.length - able.length;
      if (skipped) onToast(`已跳过 ${skipped} 个暂不可引用的文件`);
      else if (able.length > limit) onToast(`单条消息最多引用 ${limit} 个文件`);
      setItems(able.slice(0, limit));
    },
    add(item: FileLibraryItem) {
      if (!isAble(item)) return refuse(item);
      setItems((now) =>
        !now || now.length >= limit || now.some(({ uid }) => uid === item.uid) ? now : [...now, item],
      );
    },
    remove: (uid: string) => setItems((now) => now && now.filter((item) => item.uid !== uid)),
    confirm(target: FileReferenceTarget) {
      const files = (items ?? []).flatMap((item) => toReferencePayload(item) ?? []);
      if (!files.length) return onToast('所选文件缺少引用所需信息，暂不能引用到对话');
      setPendingFileReferences({ target, files, createdAt: new Date().toISOString() });
      setItems(null);
      onDone();
      const name = target.kind === 'new' ? '新对话' : target.name;
      onToast(`已引用 ${files.length} 个文件到「${name}」，可在输入框上方查看并发送`);
      if (target.kind === 'new') {
        emitCrossPlatformEvent('chat:startNewConversation');
        navigation.navigate(NAVIGATION_ROUTES.CHAT);
      } else emitCrossPlatformEvent('chat:openConversation', { chatId: Number(target.chatId) });
    },
  };
}
export const blockedReasonOf = (selected: readonly FileLibraryItem[]): string | null =>
  selected.length > 0 && !selected.some(isAble) ? NONE_ABLE : null;
