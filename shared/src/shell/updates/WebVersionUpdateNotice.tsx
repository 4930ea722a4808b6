import { X } from 'lucide-react';
import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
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

/** A newer web client is out; reloading the page fetches it. */
export function WebVersionUpdateNotice({ version, changelog, onRefresh, onDismiss }: Props) {
  const [reading, setReading] = useState(false);
  const notes = changelog.trim();
  return (
    <>
      <NoticeCard
        role="status"
        title="发现新版本"
        corner={
          <Tooltip content="关闭" placement="top" delay={300}>
            <GeneralPressable className={styles.close} accessibilityLabel="关闭更新提示" onPress={onDismiss}>
              <X size={16} />
            </GeneralPressable>
          </Tooltip>
        }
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
