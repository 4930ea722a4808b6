import { createStore, type StoreApi } from 'zustand/vanilla';
import type { ChatMessageFile } from '@/conversation/types';
import type { ComposerAsset } from '@/design/values/attachments';
import { afterFirstScreen } from '@/platform/later-part';
import { onFirstUse } from '@/platform/on-first-use';
import { release, type ComposerAttachment } from './attachment';

/** The files that wait in a composer. They upload as soon as they are picked, also while nobody looks. */
export interface AttachmentState {
  attachments: ComposerAttachment[];
  /** Opens the file dialog. */
  pick(): Promise<void>;
  pickImages(source: 'gallery' | 'camera'): Promise<void>;
  /** For files that were dropped or pasted. */
  addFiles(files: readonly File[]): Promise<void>;
  /** The records that a message carries, once every file has arrived; null when one was refused or failed. */
  upload(assets: readonly ComposerAsset[], limit: number): Promise<ChatMessageFile[] | null>;
  retry(localUri: string): Promise<void>;
  removeAt(index: number): void;
  /** Takes the finished ones out for a message, or only those with these keys. */
  take(keys?: readonly string[]): ComposerAttachment[];
  /** Puts them back in front when their message was refused. */
  giveBack(attachments: readonly ComposerAttachment[]): void;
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
      pick: async () => (await uploads()).pick(),
      pickImages: async (source) => (await uploads()).pickImages(source),
      addFiles: async (files) => (await uploads()).addFiles(files),
      upload: async (assets, limit) => (await uploads()).upload(assets, limit),
      retry: async (localUri) => (await uploads()).retry(localUri),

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
      giveBack: (returned) => set(({ attachments }) => ({ attachments: [...returned, ...attachments] })),
    };
  });
  return store;
}
