import { createStore, type StoreApi } from 'zustand/vanilla';
import type { ChatMessageFile } from '@/conversation/types';
import type { ComposerAsset } from '@/design/values/attachments';
import { afterFirstScreen } from '@/platform/later-part';
import { onFirstUse } from '@/platform/on-first-use';
import { release, type ComposerAttachment } from './attachment';

/** The files that wait in a composer. They upload as soon as they are picked, also while nobody looks. */
export interface AttachmentState {
  attachments: ComposerAttachment[];
  /** Files have been dropped before the code is there that takes them: they belong to the next message, too. */
  isTaking: boolean;
  /** Whose files these are; those of the other chats wait until their chat is shown again. */
  chat: string;
  waiting: Readonly<Record<string, ComposerAttachment[]>>;
  show(chat: string): void;
  /** Opens the file dialog. */
  handlePickFiles(): Promise<void>;
  handleSelectImage(source: 'gallery' | 'camera'): Promise<void>;
  /** For files that were dropped or pasted. */
  addFiles(files: readonly File[]): Promise<void>;
  /** The records that a message carries, once every file has arrived; null when one was refused or failed. */
  uploadComposerAttachments(
    assets: readonly ComposerAsset[],
    limit: number,
  ): Promise<ChatMessageFile[] | null>;
  retryComposerAttachment(localUri: string): Promise<void>;
  removeAt(index: number): void;
  /** Takes the finished ones out for a message, or only those with these keys. */
  take(keys?: readonly string[]): ComposerAttachment[];
  /** Puts them back in front when their message was refused. */
  giveBack(attachments: readonly ComposerAttachment[], chat: string): void;
}
/** Whose files they are, at the moment when they are picked. */
export type AttachmentOwner = () => { userId: string | undefined; chatId: number };

export function createAttachmentStore(owner: AttachmentOwner): StoreApi<AttachmentState> {
  const store: StoreApi<AttachmentState> = createStore((set, get) => {
    const uploads = onFirstUse(async () => (await import('./uploads')).createUploads(store, owner));
    // A pasted file must not wait for what uploads it.
    afterFirstScreen(uploads);
    return {
      attachments: [],
      isTaking: false,
      chat: '',
      waiting: {},
      show(next) {
        const { attachments, chat, waiting } = get();
        if (next === chat) return;
        const { [next]: shown = [], ...others } = waiting;
        set({ chat: next, attachments: shown, waiting: { ...others, [chat]: attachments } });
      },
      handlePickFiles: async () => (await uploads()).handlePickFiles(),
      handleSelectImage: async (source) => (await uploads()).handleSelectImage(source),
      async addFiles(files) {
        set({ isTaking: true });
        const { chat: own, show } = get();
        const taker = await uploads().finally(() => set({ isTaking: false }));
        // Another chat may have come into view meanwhile.
        const { chat: shown } = get();
        show(own);
        const added = taker.addFiles(files);
        show(shown);
        await added;
      },
      uploadComposerAttachments: async (assets, limit) =>
        (await uploads()).uploadComposerAttachments(assets, limit),
      retryComposerAttachment: async (localUri) => (await uploads()).retryComposerAttachment(localUri),

      removeAt(index) {
        const { attachments } = get();
        const removed = attachments[index];
        if (!removed) return;
        release(removed);
        set({ attachments: attachments.filter((entry) => entry !== removed) });
      },
      take(keys) {
        const { attachments } = get();
        const goes = ({ uploadStatus, key }: ComposerAttachment) =>
          uploadStatus === 'success' && (keys?.includes(key) ?? true);
        set({ attachments: attachments.filter((entry) => !goes(entry)) });
        return attachments.filter(goes);
      },
      giveBack: (returned, own) =>
        set(({ attachments, chat, waiting }) =>
          own === chat
            ? { attachments: [...returned, ...attachments] }
            : { waiting: { ...waiting, [own]: [...returned, ...(waiting[own] ?? [])] } },
        ),
    };
  });
  return store;
}
