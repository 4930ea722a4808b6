import { useCallback, useEffect, useState } from 'react';
import { ChatWindow } from '@/chat/window/ChatWindow';
import { HomeLink } from '@/chat/window/header/HomeLink';
import { Button } from '@/design/controls/button';
import { LoadingComponent } from '@/design/controls/loading';
import { getSharingHashFromWindow } from '@/routing/web-path';
import { useSharingContext } from '@/team/sharing/store';
import styles from './sharing-page.module.css';

/** Public page for a shared chat. */
export default function SharingPage() {
  const sharedChat = useSharingContext((state) => state.group);
  // The owner may have deleted all shared messages.
  const isEmpty = useSharingContext((state) => state.groupMessages.length === 0);
  const refresh = useSharingContext((state) => state.refreshByHash);
  const [hash] = useState(getSharingHashFromWindow);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>(hash ? 'loading' : 'loaded');
  const load = useCallback(async () => {
    if (!hash) return;
    setState('loading');
    setState((await refresh(hash)) === 'failed' ? 'failed' : 'loaded');
  }, [hash, refresh]);
  useEffect(() => void load(), [load]);

  if (state === 'loading')
    return (
      <div className={styles.middle}>
        <LoadingComponent isModal={false} displayText="正在加载分享内容..." />
      </div>
    );
  if (sharedChat && !isEmpty)
    return (
      <ChatWindow
        mode="sharing"
        selectedConvo={{ id: sharedChat.meta.chat_id, name: sharedChat.name }}
        isPhone={false}
      />
    );
  return (
    <div className={styles.middle} role="alert">
      <div className={styles.corner}>
        <HomeLink />
      </div>
      {state === 'failed' ? '加载分享内容失败' : '无效的分享链接'}
      {state === 'failed' ? <Button onClick={() => void load()}>重试</Button> : null}
    </div>
  );
}
