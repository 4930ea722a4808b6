import { draftKey } from '@/navigation/drafts';
import { createListMerger } from '@/core/storage/merge-drafts';
import { persistDrafts } from '@/core/storage/persist-drafts';
import type { ComposerAttachment } from '../attachments/attachment';
import { releaseLocalCopy } from '../attachments/attachment';
import { subscribeFileReferences } from '@/conversation/library/file-reference-draft';
import type { DraftStores } from './draft';
import { mergeLinkedItems, NO_LINKED_ITEMS, type LinkedItems } from './linked-items';
import { watchFailedMessages } from './failed-messages';

/** Persisted attachments of one chat. Only finished uploads, because the service has them. */
interface StoredItems extends LinkedItems {
  files: Omit<ComposerAttachment, 'file'>[];
}
const toStoredFile = ({ file: _, ...attachment }: ComposerAttachment): StoredItems['files'][number] => ({
  ...attachment,
  localUri: attachment.key,
});
const NO_STORED_ITEMS: StoredItems = { ...NO_LINKED_ITEMS, files: [] };
const isUploaded = ({ uploadStatus }: ComposerAttachment): boolean => uploadStatus === 'success';

function isAmong(items: readonly unknown[]): (item: unknown) => boolean {
  const texts = new Set(items.map((item) => JSON.stringify(item)));
  return (item) => texts.has(JSON.stringify(item));
}

/** Restores a user's attachments after a restart and persists changes. Returns a function that stops it. */
export function persistAttachments(stores: DraftStores, userId: string): () => void {
  const { chat, navigation, attachments, linkedItems } = stores;

  function read(): Record<string, StoredItems> {
    const { attachments: openAttachments, openChatKey, otherChats } = attachments.getState();
    const files: Record<string, ComposerAttachment[]> = { ...otherChats, [openChatKey]: openAttachments };
    const itemsByChat = new Map(linkedItems.all());
    const { pendingDraft } = linkedItems;
    if (pendingDraft) {
      const name = draftKey(pendingDraft.chat);
      itemsByChat.set(name, mergeLinkedItems(pendingDraft, itemsByChat.get(name) ?? NO_LINKED_ITEMS));
      files[name] = [...pendingDraft.attachments, ...(files[name] ?? [])];
    }
    return Object.fromEntries(
      [...new Set([...itemsByChat.keys(), ...Object.keys(files)])].flatMap((name) => {
        const { quotes, references } = itemsByChat.get(name) ?? NO_LINKED_ITEMS;
        const uploaded = (files[name] ?? []).filter(isUploaded).map(toStoredFile);
        const isEmpty = !quotes.length && !references.length && !uploaded.length;
        return isEmpty ? [] : [[name, { quotes, references, files: uploaded }] as const];
      }),
    );
  }

  /** Removes items that were sent or removed in another window. */
  function removeMissing(name: string, remote: StoredItems): void {
    linkedItems.update(name, ({ quotes, references }) => ({
      quotes: quotes.filter(isAmong(remote.quotes)),
      references: references.filter(isAmong(remote.references)),
    }));
    const isRemoteFile = isAmong(remote.files);
    const { attachments: openAttachments, openChatKey, otherChats } = attachments.getState();
    const files = (openChatKey === name ? openAttachments : otherChats[name]) ?? [];
    const remaining = files.filter((file) => !isUploaded(file) || isRemoteFile(toStoredFile(file)));
    if (remaining.length === files.length) return;
    for (const file of files) if (!remaining.includes(file)) releaseLocalCopy(file);
    attachments.setState(
      openChatKey === name
        ? { attachments: remaining }
        : { otherChats: { ...otherChats, [name]: remaining } },
    );
  }

  let stopWatchingFailed: (() => void) | undefined;
  const persistence = persistDrafts<StoredItems>({
    prefix: `with_${userId}_`,
    isPermanent: true,
    merger: createListMerger(),
    restore(storedItems) {
      for (const [name, { quotes = [], references = [], files = [] }] of Object.entries<Partial<StoredItems>>(
        storedItems,
      )) {
        linkedItems.restore({ quotes, references }, name);
        if (files.length)
          attachments.getState().restore(
            files.map((file) => ({ ...file, file: new Blob() })),
            name,
          );
      }
      stopWatchingFailed = watchFailedMessages(stores);
    },
    read,
    onRemoteChange: (name, remote) => removeMissing(name, { ...NO_STORED_ITEMS, ...remote }),
    subscribe(onChange) {
      const stops = [
        chat.subscribe(onChange),
        navigation.subscribe(onChange),
        attachments.subscribe(onChange),
        subscribeFileReferences(onChange),
      ];
      return () => stops.forEach((stop) => stop());
    },
  });
  return () => {
    stopWatchingFailed?.();
    persistence.stop();
  };
}
