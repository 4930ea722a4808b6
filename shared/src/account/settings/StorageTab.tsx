import { Button } from '@/design/controls/button';
import { ContentCard } from '@/design/screen';
import styles from './settings.module.css';
import { useChatCache } from './use-chat-cache';

export function StorageTab() {
  const { size, isClearing, clear } = useChatCache('清除聊天缓存失败');
  return (
    <ContentCard>
      <div className={styles.storage}>
        <p>聊天缓存总占用：{size ?? '统计中...'}</p>
        <p className={styles.quiet}>清除缓存不会影响服务器上的聊天记录，仅清除本地缓存。</p>
        <Button disabled={isClearing} onClick={() => void clear()}>
          {isClearing ? '清除中...' : '清除聊天缓存'}
        </Button>
      </div>
    </ContentCard>
  );
}
