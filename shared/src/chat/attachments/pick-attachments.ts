import { showGlobalToast } from '@/design/theme';
import { CHAT_ATTACHMENT_ACCEPT } from '@/design/values/attachment-extensions';
import { CHAT_ATTACHMENT_LIMIT, tooManyAttachments } from '@/design/values/attachment-limit';
import { pickFiles } from '@/platform/files';
import type { AttachmentState } from './attachment-store';
import { captureImage, pickImage } from './pick-image';

/** The composer's file dialogs. They open with the press, even while the code that uploads the files is still loading. */
export function createPicking(
  getState: () => AttachmentState,
): Pick<AttachmentState, 'handlePickFiles' | 'handleSelectImage'> {
  /** The number of files that can be added; tells the user if there is no room. */
  const readRoom = () => {
    const room = CHAT_ATTACHMENT_LIMIT - getState().attachments.length;
    if (room <= 0) showGlobalToast(tooManyAttachments(CHAT_ATTACHMENT_LIMIT), 'error');
    return Math.max(0, room);
  };
  return {
    async handlePickFiles() {
      const room = readRoom();
      if (!room) return;
      try {
        const picked = await pickFiles({ multiple: true, maxFiles: room, accept: CHAT_ATTACHMENT_ACCEPT });
        if (!picked.canceled) await getState().addFiles(picked.files);
      } catch (error) {
        console.error('handlePickFiles error:', error);
        showGlobalToast('选择文件失败', 'error');
      }
    },
    async handleSelectImage(source) {
      const room = source === 'gallery' ? readRoom() : 1;
      if (!room) return;
      try {
        const picked = await (source === 'gallery'
          ? pickImage({ multiple: true, maxImages: room })
          : captureImage());
        if (!picked.canceled) await getState().addFiles(picked.files);
      } catch (error) {
        console.error('handleSelectImage error:', error);
        showGlobalToast('选择图片失败', 'error');
      }
    },
  };
}
