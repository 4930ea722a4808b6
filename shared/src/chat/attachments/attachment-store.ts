import { createStore, type StoreApi } from 'zustand/vanilla';
import { buildPublicObjectUrl, uploadFileWithProgress } from '@/core/http';
import {
  CHAT_ATTACHMENT_ACCEPT,
  CHAT_ATTACHMENT_LIMIT,
  fileToComposerAsset,
  type ComposerAsset,
} from '@/design/values/attachments';
import { showGlobalToast } from '@/design/theme';
import { pickFiles } from '@/platform/files';
import { Toast } from '@/platform/toast';
import type { ChatMessageFile } from '@/conversation/types';
import {
  ATTACHMENT_BUCKET,
  refusalOf,
  release,
  toAttachment,
  toMessageFile,
  type ComposerAttachment,
} from './attachment';
import { captureImage, pickImage } from './pick-image';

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

const UPLOAD_FAILED = '网络异常，附件上传失败，请重试。';
const refuse = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};
const tooMany = (limit: number) => `最多只能选择${limit}个附件`;

export function createAttachmentStore(
  owner: () => { userId: string | undefined; chatId: number },
): StoreApi<AttachmentState> {
  return createStore<AttachmentState>((set, get) => {
    const change = (localUri: string, fields: Partial<ComposerAttachment>) =>
      set(({ attachments }) => ({
        attachments: attachments.map((entry) =>
          entry.localUri === localUri ? { ...entry, ...fields } : entry,
        ),
      }));

    async function send({
      localUri,
      key,
      file,
      mime_type,
      displayName,
    }: ComposerAttachment): Promise<boolean> {
      const path = key.slice(ATTACHMENT_BUCKET.length + 1);
      const { error } = await uploadFileWithProgress({
        bucket: ATTACHMENT_BUCKET,
        path,
        file,
        contentType: mime_type,
        options: { cacheControl: '3600', upsert: true },
        onProgress: (progress) => change(localUri, { progress }),
      });
      if (error === undefined) {
        change(localUri, { uploadStatus: 'success', uri: buildPublicObjectUrl(ATTACHMENT_BUCKET, path) });
        return true;
      }
      console.error('Upload error for attachment:', error);
      // Whoever has removed the file meanwhile need not hear of it.
      const isShown = get().attachments.some((entry) => entry.localUri === localUri);
      change(localUri, { uploadStatus: 'failed' });
      if (isShown) Toast.show({ type: 'error', text1: UPLOAD_FAILED, text2: displayName });
      return false;
    }

    return {
      attachments: [],

      async pick() {
        const room = CHAT_ATTACHMENT_LIMIT - get().attachments.length;
        if (room <= 0) return void refuse(tooMany(CHAT_ATTACHMENT_LIMIT));
        try {
          const picked = await pickFiles({ multiple: true, maxFiles: room, accept: CHAT_ATTACHMENT_ACCEPT });
          if (!picked.canceled) await get().addFiles(picked.files);
        } catch (error) {
          console.error('handlePickFiles error:', error);
          refuse('选择文件失败');
        }
      },
      async pickImages(source) {
        const room = CHAT_ATTACHMENT_LIMIT - get().attachments.length;
        if (source === 'gallery' && room <= 0) return void refuse(tooMany(CHAT_ATTACHMENT_LIMIT));
        try {
          const picked = await (source === 'gallery'
            ? pickImage({ multiple: true, maxImages: room })
            : captureImage());
          if (!picked.canceled) await get().upload(picked.assets, CHAT_ATTACHMENT_LIMIT);
        } catch (error) {
          console.error('handleSelectImage error:', error);
          refuse('选择图片失败');
        }
      },
      async addFiles(files) {
        await get().upload(files.map(fileToComposerAsset), CHAT_ATTACHMENT_LIMIT);
      },

      async upload(assets, limit) {
        const { userId, chatId } = owner();
        if (!userId) return refuse('请先登录');
        const accepted = assets.filter((asset) => {
          const reason = refusalOf(asset);
          if (reason) Toast.show({ type: 'error', text1: reason, text2: asset.fileName });
          return !reason;
        });
        if (!accepted.length) return null;
        if (get().attachments.length + accepted.length > limit) return refuse(tooMany(limit));
        const now = Date.now();
        const added = accepted.map((asset, index) => toAttachment(asset, { userId, chatId }, index, now));
        set(({ attachments }) => ({ attachments: [...attachments, ...added] }));
        const done = await Promise.all(added.map(send));
        return done.every(Boolean) ? added.map(toMessageFile) : null;
      },

      async retry(localUri) {
        const { attachments } = get();
        const entry = attachments.find((other) => other.localUri === localUri);
        if (!entry) return;
        if (attachments.some(({ uploadStatus }) => uploadStatus === 'uploading')) {
          refuse('附件上传中，请稍候');
          return;
        }
        change(localUri, { uploadStatus: 'uploading', progress: 0 });
        await send(entry);
      },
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
}
