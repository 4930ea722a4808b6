import styles from './banners.module.css';
import type { OutreachZeroPendingBannerProps } from './props';

/** Shown when no company awaits approval any more. */
export const OutreachZeroPendingBanner = ({ approvedCount, compact }: OutreachZeroPendingBannerProps) => (
  <div className={styles.done} data-compact={compact || undefined}>
    <span>✓ 今日已清空</span>
    <h3>今日待审批已全部审批完成</h3>
    <p>
      {approvedCount > 0
        ? `触达助手正在后台按计划自动推进：共有 ${approvedCount} 家客户已审批任务。有客户回信时我们会第一时间通知你。`
        : '触达助手当前已无待审批任务。有新的待办或客户回信时我们会第一时间通知你。'}
    </p>
  </div>
);
