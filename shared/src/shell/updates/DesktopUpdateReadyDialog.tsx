import { NoticeButton, NoticeCard } from './NoticeCard';

interface Props {
  version: string | null;
  onInstall: () => unknown;
  onCancel: () => unknown;
}

/** Offers to install a downloaded version. The page stays usable meanwhile. */
export const DesktopUpdateReadyDialog = ({ version, onInstall, onCancel }: Props) => (
  <NoticeCard
    role="dialog"
    title="新版本已就绪"
    actions={
      <>
        <NoticeButton text="取消" onPress={onCancel} />
        <NoticeButton text="立即安装" primary onPress={onInstall} />
      </>
    }
  >
    {version ? <p>版本 {version}</p> : null}
  </NoticeCard>
);
