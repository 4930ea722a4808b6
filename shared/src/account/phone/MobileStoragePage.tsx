import { Button } from '@/design/controls/button';
import { ContentCard } from '@/design/screen';
import { useChatCache } from '../settings/use-chat-cache';
import { backToMenu, PhonePage, type PhonePageProps } from './PhonePage';
import styles from './phone-page.module.css';

/** The storage used by the chats on this device. */
export default function MobileStoragePage({ navigation }: PhonePageProps) {
  const { size, isClearing, clear } = useChatCache('清除缓存失败');
  return (
    <PhonePage title="存储空间" goBack={backToMenu(navigation)}>
      <ContentCard title="聊天缓存">
        <div className={styles.stack}>
          <p>{size === null ? '正在统计缓存数据...' : `聊天缓存总占用：${size}`}</p>
          <Button disabled={isClearing} onClick={() => void clear()}>
            {isClearing ? '清除中...' : '清除聊天缓存'}
          </Button>
        </div>
      </ContentCard>
    </PhonePage>
  );
}
