import { useState } from 'react';
import { setPendingFileReferences } from '@/conversation/library/file-reference-draft';
import { toReferencePayload } from '@/conversation/library/reference-payload';
import type { FileLibraryItem } from '@/conversation/library/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** The chat in which files are referenced. */
export type FileReferenceTarget = { kind: 'new' } | { kind: 'existing'; chatId: string; name: string };

const canReference = ({ capabilities }: FileLibraryItem) => capabilities?.reference === true;
const NONE_SUPPORTED_TEXT = '所选文件都暂不可引用到对话';

/** References files in a chat, which attaches them to its next message: selects the chat, then passes them to its composer. */
export function useReferences(limit: number, showInfo: (text: string) => void, onDone: () => void) {
  const [items, setItems] = useState<readonly FileLibraryItem[] | null>(null);
  const showBlockedReason = ({ capabilities }: FileLibraryItem) =>
    showInfo(capabilities?.referenceBlockedReason || '该文件暂不能引用到对话');

  return {
    /** The files to reference while the target is selected, else null. */
    items,
    close: () => setItems(null),
    open: (item: FileLibraryItem) => (canReference(item) ? setItems([item]) : showBlockedReason(item)),
    openAll(selected: readonly FileLibraryItem[]) {
      const supported = selected.filter(canReference);
      if (!supported.length) return showInfo(NONE_SUPPORTED_TEXT);
      const skipped = selected.length - supported.length;
      if (skipped) showInfo(`已跳过 ${skipped} 个暂不可引用的文件`);
      else if (supported.length > limit) showInfo(`单条消息最多引用 ${limit} 个文件`);
      setItems(supported.slice(0, limit));
    },
    add(item: FileLibraryItem) {
      if (!canReference(item)) return showBlockedReason(item);
      setItems((current) =>
        !current || current.length >= limit || current.some(({ uid }) => uid === item.uid)
          ? current
          : [...current, item],
      );
    },
    remove: (uid: string) => setItems((current) => current && current.filter((item) => item.uid !== uid)),
    confirm(target: FileReferenceTarget) {
      const files = (items ?? []).flatMap((item) => toReferencePayload(item) ?? []);
      if (!files.length) return showInfo('所选文件缺少引用所需信息，暂不能引用到对话');
      setPendingFileReferences({ target, files, createdAt: new Date().toISOString() });
      setItems(null);
      onDone();
      const name = target.kind === 'new' ? '新对话' : target.name;
      showInfo(`已引用 ${files.length} 个文件到「${name}」，可在输入框上方查看并发送`);
      if (target.kind === 'new') {
        emitCrossPlatformEvent('chat:startNewConversation');
        navigation.navigate(NAVIGATION_ROUTES.CHAT);
      } else emitCrossPlatformEvent('chat:openConversation', { chatId: Number(target.chatId) });
    },
  };
}
export const blockedReasonOf = (selected: readonly FileLibraryItem[]): string | null =>
  selected.length > 0 && !selected.some(canReference) ? NONE_SUPPORTED_TEXT : null;
