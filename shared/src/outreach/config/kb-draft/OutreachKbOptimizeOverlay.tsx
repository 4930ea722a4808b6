import { useEffect, useState } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { OverlayPortal, useDialog } from '@/design/overlay';
import { preventPageClose } from '@/platform/prevent-page-close';
import styles from './kb-draft.module.css';
import type { OutreachKbOptimizeOverlayProps } from './props';

const SLOW_HINT_AFTER_SECONDS = 30;
const SLOW_HINT_TEXT = '网络较慢时最长约 90 秒，请再稍候。';
const SECOND = 1000;

/** Blocks the window while the draft is generated; only its button cancels. */
export const OutreachKbOptimizeOverlay = ({ onCancel }: OutreachKbOptimizeOverlayProps) => (
  <OverlayPortal layer="loading" fades>
    <ProgressDialog onCancel={onCancel} />
  </OverlayPortal>
);

function ProgressDialog({ onCancel }: OutreachKbOptimizeOverlayProps) {
  const [seconds, setSeconds] = useState(0);
  const dialog = useDialog({ name: '正在读取企业档案并生成配置' });
  useEffect(() => preventPageClose(), []);
  useEffect(() => {
    const start = Date.now();
    const timer = setInterval(() => setSeconds(Math.floor((Date.now() - start) / SECOND)), SECOND);
    return () => clearInterval(timer);
  }, []);
  return (
    <div className={styles.backdrop}>
      <div {...dialog} className={styles.waiting}>
        <Spinner size={40} />
        <h2>正在读取企业档案并生成配置</h2>
        <p>通常需要 20–40 秒，完成后会自动打开预览。请先不要离开此页面。</p>
        {seconds >= SLOW_HINT_AFTER_SECONDS ? <p>{SLOW_HINT_TEXT}</p> : null}
        <small>已等待 {seconds} 秒</small>
        <Button aria-label="取消本次企业档案优化" onClick={onCancel}>
          取消
        </Button>
      </div>
    </div>
  );
}
