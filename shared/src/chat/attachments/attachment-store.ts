import { createStore, type StoreApi } from 'zustand/vanilla';
import type { ChatMessageFile } from '@/conversation/types';
import type { ComposerAsset } from '@/design/values/attachments';
import { afterFirstScreen } from '@/platform/later-part';
import { onFirstUse } from '@/platform/on-first-use';
import { releaseLocalCopy, type ComposerAttachment } from './attachment';
import { createPicking } from './pick-attachments';

/** The attachments of the composer. Uploads start when files are picked and continue while another chat is open. */
export interface AttachmentState {
  attachments: ComposerAttachment[];
  /** True while added files wait for the upload code to load; they belong to the next message too. */
  isAddingFiles: boolean;
  /** The `draftKey` of the open chat. Attachments of other chats are in `otherChats` until their chat is opened again. */
  openChatKey: string;
  otherChats: Readonly<Record<string, ComposerAttachment[]>>;
  openChat(chatKey: string): void;
  /** Opens the file dialog. */
  handlePickFiles(): Promise<void>;
  handleSelectImage(source: 'gallery' | 'camera'): Promise<void>;
  /** Adds dropped or pasted files. */
  addFiles(files: readonly File[]): Promise<void>;
  /** Uploads the files, except refused ones. Returns their records, or null if none is left or any failed. */
  uploadComposerAttachments(
    assets: readonly ComposerAsset[],
    limit: number,
  ): Promise<ChatMessageFile[] | null>;
  retryComposerAttachment(localUri: string): Promise<void>;
  removeAt(index: number): void;
  /** Removes and returns the uploaded attachments, or only those with these keys. */
  takeUploaded(keys?: readonly string[]): ComposerAttachment[];
  /** The attachments of a chat, open or not. */
  of(chatKey: string): ComposerAttachment[];
  change(chatKey: string, change: (attachments: ComposerAttachment[]) => ComposerAttachment[]): void;
}
export const isUploading = ({ isAddingFiles, attachments }: AttachmentState): boolean =>
  isAddingFiles || attachments.some(({ uploadStatus }) => uploadStatus === 'uploading');

/** Returns the current user and chat; read when files are picked. */
export type AttachmentOwner = () => { userId: string | undefined; chatId: number };

export function createAttachmentStore(owner: AttachmentOwner): StoreApi<AttachmentState> {
  const store: StoreApi<AttachmentState> = createStore((set, get) => {
    const uploads = onFirstUse(async () => (await import('./uploads')).createUploads(store, owner));
    // Preloads the upload code, so that a pasted file need not wait for it.
    afterFirstScreen(uploads);
    return {
      attachments: [],
      isAddingFiles: false,
      openChatKey: '',
      otherChats: {},
      openChat(next) {
        const { attachments, openChatKey, otherChats } = get();
        if (next === openChatKey) return;
        const { [next]: nextAttachments = [], ...others } = otherChats;
        set({
          openChatKey: next,
          attachments: nextAttachments,
          otherChats: { ...others, [openChatKey]: attachments },
        });
      },
      ...createPicking(get),
      async addFiles(files) {
        // The files belong to this chat, even if the user opens another one while the upload code loads.
        const { openChatKey } = get();
        set({ isAddingFiles: true });
        const { addFiles } = await uploads().finally(() => set({ isAddingFiles: false }));
        await addFiles(files, openChatKey);
      },
      uploadComposerAttachments: async (assets, limit) =>
        (await uploads()).uploadComposerAttachments(assets, limit),
      retryComposerAttachment: async (localUri) => (await uploads()).retryComposerAttachment(localUri),

      removeAt(index) {
        const { attachments } = get();
        const removed = attachments[index];
        if (!removed) return;
        releaseLocalCopy(removed);
        set({ attachments: attachments.filter((entry) => entry !== removed) });
      },
      takeUploaded(keys) {
        const { attachments } = get();
        const isTaken = ({ uploadStatus, key }: ComposerAttachment) =>
          uploadStatus === 'success' && (keys?.includes(key) ?? true);
        set({ attachments: attachments.filter((entry) => !isTaken(entry)) });
        return attachments.filter(isTaken);
      },
      of(chatKey) {
        const { attachments, openChatKey, otherChats } = get();
        return (chatKey === openChatKey ? attachments : otherChats[chatKey]) ?? [];
      },
      change: (chatKey, change) =>
        set(({ attachments, openChatKey, otherChats }) =>
          chatKey === openChatKey
            ? { attachments: change(attachments) }
            : { otherChats: { ...otherChats, [chatKey]: change(otherChats[chatKey] ?? []) } },
        ),
    };
  });
  return store;
}
