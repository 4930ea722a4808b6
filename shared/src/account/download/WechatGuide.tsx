import { useState } from 'react';
import { OverlayPortal, useDialog } from '@/design/overlay';
import { buildWechatGuideArrow, WECHAT_GUIDE_BUBBLE_WIDTH } from './guide-arrow';
import styles from './wechat-guide.module.css';

/** Shows how to leave WeChat's browser through its menu. A press anywhere closes it. */
export const WechatGuide = ({ onClose }: { onClose(): void }) => (
  <OverlayPortal layer="modal" fades>
    <Guide onClose={onClose} />
  </OverlayPortal>
);

function Guide({ onClose }: { onClose(): void }) {
  const dialog = useDialog({ name: '在浏览器中打开', onDismiss: onClose });
  const [{ line, head, top, right }] = useState(() => buildWechatGuideArrow(window.innerWidth));
  return (
    <div {...dialog} className={styles.guide}>
      <button type="button" className={styles.cover} aria-label="关闭" onClick={onClose} />
      <svg className={styles.arrow} aria-hidden>
        <path d={line} fill="none" stroke="#fff" strokeWidth={1.6} strokeDasharray="6 6" />
        <path d={head} fill="#fff" />
      </svg>
      <p className={styles.bubble} style={{ top, right, width: WECHAT_GUIDE_BUBBLE_WIDTH }}>
        点击右上角 ···
        <br />
        选择“在浏览器中打开”
      </p>
      <p className={styles.hint}>点击任意空白处关闭</p>
    </div>
  );
}
