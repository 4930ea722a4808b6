import type { GalleryEntry } from '@/design/gallery-entry';
import { DesktopUpdateInstallingToast } from './DesktopUpdateInstallingToast';
import { DesktopUpdateReadyDialog } from './DesktopUpdateReadyDialog';
import { DesktopUpdateToast } from './DesktopUpdateToast';
import { mapUpdateErrorMessage } from './update-error-text';
import { WebVersionUpdateNotice } from './WebVersionUpdateNotice';

const ignore = () => {};
const notes =
  '## 新增\n\n- **潜客筛选**：按国家和行业组合筛选\n- 邮件支持定时发送\n\n## 修复\n\n- 导出大文件时不再中断';

export default {
  title: '更新提示',
  states: {
    新版本已就绪: <DesktopUpdateReadyDialog version="1.5.132" onInstall={ignore} onCancel={ignore} />,
    下载失败: (
      <DesktopUpdateToast
        error={mapUpdateErrorMessage('net::ERR_NETWORK_CHANGED')}
        onRetry={ignore}
        onDownload={ignore}
        onClose={ignore}
      />
    ),
    正在安装: <DesktopUpdateInstallingToast />,
    网页新版本: (
      <WebVersionUpdateNotice version="1.9.240" changelog={notes} onRefresh={ignore} onDismiss={ignore} />
    ),
  },
} satisfies GalleryEntry;
