import { pause } from '@/platform/pause';
import type { GalleryEntry } from '../../gallery-entry';
import { opener } from '../../gallery-opener';
import { ConfirmDialog } from './ConfirmDialog';

export default {
  title: '确认对话框',
  states: {
    删除: opener('删除', (isOpen, close) => (
      <ConfirmDialog
        visible={isOpen}
        title="移除成员"
        description="移除后该成员将无法使用企业权益。"
        confirmText="移除"
        busyText="移除中..."
        isDanger
        onConfirm={() => pause(1000).then(close)}
        onClose={close}
      />
    )),
  },
} satisfies GalleryEntry;
