import { NoticeCard } from './NoticeCard';

/** Visible until the window closes for the installer. */
export const DesktopUpdateInstallingToast = () => (
  <NoticeCard role="status" title="正在准备安装更新">
    <p>应用即将关闭，请在安装向导中完成更新并查看安装进度。</p>
  </NoticeCard>
);
