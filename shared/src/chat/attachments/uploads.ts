import type { StoreApi } from 'zustand/vanilla';
import { buildPublicObjectUrl, uploadFileWithProgress } from '@/core/http';
import type { ChatMessageFile } from '@/conversation/types';
import { fileToComposerAsset, type ComposerAsset } from '@/design/values/attachments';
import { CHAT_ATTACHMENT_LIMIT, tooManyAttachments } from '@/design/values/attachment-limit';
import { showGlobalToast } from '@/design/theme';
import { getChangedFileError } from '@/platform/files';
import { Toast } from '@/platform/toast';
import { ATTACHMENT_BUCKET, toMessageFile, type ComposerAttachment } from './attachment';
import type { AttachmentOwner, AttachmentState } from './attachment-store';
import { getRefusalText, toAttachment } from './picked-file';

const UPLOAD_FAILED = '网络异常，附件上传失败，请重试。';
/** Shows the error and returns null, the result of a refused upload. */
const showError = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};

/** Implements the uploading part of the attachment store. */
export function createUploads({ getState, setState }: StoreApi<AttachmentState>, owner: AttachmentOwner) {
  /** Updates an attachment of any chat, open or not. */
  function updateAttachment(localUri: string, fields: Partial<ComposerAttachment>): void {
    const changed = (list: ComposerAttachment[]) =>
      list.map((entry) => (entry.localUri === localUri ? { ...entry, ...fields } : entry));
    setState(({ attachments, otherChats }) => ({
      attachments: changed(attachments),
      otherChats: Object.fromEntries(Object.entries(otherChats).map(([chat, list]) => [chat, changed(list)])),
    }));
  }

  async function upload({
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
      onProgress: (progress) => updateAttachment(localUri, { progress }),
    });
    if (error === undefined) {
      updateAttachment(localUri, {
        uploadStatus: 'success',
        uri: buildPublicObjectUrl(ATTACHMENT_BUCKET, path),
      });
      return true;
    }
    console.error('Upload error for attachment:', error);
    // If the file changed on disk, retrying cannot help.
    const changed = file instanceof File ? await getChangedFileError([file]) : undefined;
    // No message for a file that the user has removed or left in another chat.
    const isShown = getState().attachments.some((entry) => entry.localUri === localUri);
    updateAttachment(localUri, { uploadStatus: 'failed' });
    if (isShown) Toast.show({ type: 'error', text1: changed ?? UPLOAD_FAILED, text2: displayName });
    return false;
  }

  /** Adds the files to a chat and uploads them, as described in `AttachmentState`. */
  async function uploadComposerAttachments(
    assets: readonly ComposerAsset[],
    limit: number,
    chatKey = getState().openChatKey,
  ): Promise<ChatMessageFile[] | null> {
    const { userId, chatId } = owner();
    if (!userId) return showError('请先登录');
    const accepted = assets.filter((asset) => !getRefusalText(asset));
    const refused = assets.filter((asset) => getRefusalText(asset));
    // One notice for all, because a second notice would replace the first.
    if (refused.length)
      Toast.show({
        type: 'error',
        text1: [...new Set(refused.map(getRefusalText))].join('；'),
        text2: refused.map(({ fileName }) => fileName).join('、'),
      });
    if (!accepted.length) return null;
    const { of, change } = getState();
    if (of(chatKey).length + accepted.length > limit) return showError(tooManyAttachments(limit));
    const now = Date.now();
    const added = accepted.map((asset, index) => toAttachment(asset, { userId, chatId }, index, now));
    change(chatKey, (attachments) => [...attachments, ...added]);
    const areUploaded = await Promise.all(added.map(upload));
    return areUploaded.every(Boolean) ? added.map(toMessageFile) : null;
  }

  async function addFiles(files: readonly File[], chatKey?: string): Promise<void> {
    await uploadComposerAttachments(files.map(fileToComposerAsset), CHAT_ATTACHMENT_LIMIT, chatKey);
  }

  async function retryComposerAttachment(localUri: string): Promise<void> {
    const { attachments } = getState();
    const entry = attachments.find((other) => other.localUri === localUri);
    if (!entry) return;
    if (attachments.some(({ uploadStatus }) => uploadStatus === 'uploading')) {
      showError('附件上传中，请稍候');
      return;
    }
    updateAttachment(localUri, { uploadStatus: 'uploading', progress: 0 });
    await upload(entry);
  }

  return { addFiles, uploadComposerAttachments, retryComposerAttachment };
}
