import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { NoticeButton, NoticeCard } from './NoticeCard';
import styles from './notices.module.css';

interface Props {
  version: string;
  /** Markdown. */
  changelog: string;
  onRefresh: () => unknown;
  onDismiss: () => unknown;
}

/** Announces a newer web client, which the user gets by reloading the page. */
export function WebVersionUpdateNotice({ version, changelog, onRefresh, onDismiss }: Props) {
  const [reading, setReading] = useState(false);
  const notes = changelog.trim();
  return (
    <>
      <NoticeCard
        role="status"
        title="发现新版本"
        onClose={onDismiss}
        actions={
          <>
            <NoticeButton text="查看更新内容" onPress={() => setReading(true)} />
            <NoticeButton text="立即更新" primary onPress={onRefresh} />
          </>
        }
      >
        <p>版本 {version}</p>
      </NoticeCard>
      <GeneralModal
        visible={reading}
        onClose={() => setReading(false)}
        type="form"
        title="更新内容"
        showButton={false}
        width={560}
        formContent={
          <div className={styles.notes}>
            {notes ? <StreamMarkdownWrapper content={notes} isVerySmallScreen={false} /> : '暂无更新说明'}
          </div>
        }
      />
    </>
  );
}
