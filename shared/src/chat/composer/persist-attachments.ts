import { draftKey } from '@/navigation/drafts';
import { createListMerger } from '@/core/storage/merge-drafts';
import { persistDrafts } from '@/core/storage/persist-drafts';
import type { ComposerAttachment } from '../attachments/attachment';
import { releaseLocalCopy } from '../attachments/attachment';
import { subscribeFileReferences } from '@/conversation/library/file-reference-draft';
import type { DraftStores } from './draft';
import { mergeLinkedItems, NO_LINKED_ITEMS, type LinkedItems } from './linked-items';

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
      const chatKey = draftKey(pendingDraft.chat);
      itemsByChat.set(chatKey, mergeLinkedItems(pendingDraft, itemsByChat.get(chatKey) ?? NO_LINKED_ITEMS));
      files[chatKey] = [...pendingDraft.attachments, ...(files[chatKey] ?? [])];
    }
    return Object.fromEntries(
      [...new Set([...itemsByChat.keys(), ...Object.keys(files)])].flatMap((chatKey) => {
        const { quotes, references } = itemsByChat.get(chatKey) ?? NO_LINKED_ITEMS;
        const uploaded = (files[chatKey] ?? []).filter(isUploaded).map(toStoredFile);
        const isEmpty = !quotes.length && !references.length && !uploaded.length;
        return isEmpty ? [] : [[chatKey, { quotes, references, files: uploaded }] as const];
      }),
    );
  }

  /** Removes items that another window has sent or removed: `others` is what it has stored. */
  function removeMissing(chatKey: string, others: StoredItems): void {
    linkedItems.update(chatKey, ({ quotes, references }) => ({
      quotes: quotes.filter(isAmong(others.quotes)),
      references: references.filter(isAmong(others.references)),
    }));
    const isStoredFile = isAmong(others.files);
    const isMissing = (file: ComposerAttachment) => isUploaded(file) && !isStoredFile(toStoredFile(file));
    attachments.getState().change(chatKey, (files) => {
      files.filter(isMissing).forEach(releaseLocalCopy);
      return files.some(isMissing) ? files.filter((file) => !isMissing(file)) : files;
    });
  }

  return persistDrafts<StoredItems>({
    prefix: `with_${userId}_`,
    merger: createListMerger(),
    restore(storedItems) {
      for (const [chatKey, { quotes = [], references = [], files = [] }] of Object.entries<
        Partial<StoredItems>
      >(storedItems)) {
        linkedItems.restore({ quotes, references }, chatKey);
        if (files.length)
          attachments
            .getState()
            .change(chatKey, (added) => [...files.map((file) => ({ ...file, file: new Blob() })), ...added]);
      }
    },
    read,
    onRemoteChange: (chatKey, others) => removeMissing(chatKey, { ...NO_STORED_ITEMS, ...others }),
    subscribe(onChange) {
      const stops = [
        chat.subscribe(onChange),
        navigation.subscribe(onChange),
        attachments.subscribe(onChange),
        subscribeFileReferences(onChange),
      ];
      return () => stops.forEach((stop) => stop());
    },
  }).stop;
}
