import { NoticeButton, NoticeCard } from './NoticeCard';

interface Props {
  version: string | null;
  onInstall: () => unknown;
  onCancel: () => unknown;
}

/** A new version lies ready. The page stays usable while the user decides. */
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
