import { ChevronDown, ChevronUp, SlidersHorizontal } from 'lucide-react';
import { Button } from '@/design/controls/button';
import styles from './form/form.module.css';
import type { OutreachMoreConfigAccordionProps } from './props';

/** Collapsible optional settings; their content is mounted only while expanded. */
export function OutreachMoreConfigAccordion(props: OutreachMoreConfigAccordionProps) {
  const { expanded, onToggle, hasError = false, readOnly = false, children, onRestoreDefaults } = props;
  const Chevron = expanded ? ChevronUp : ChevronDown;
  return (
    <div className={styles.more} data-more-config data-error={hasError || undefined}>
      <button
        type="button"
        className={styles.moreHead}
        aria-label={`${expanded ? '收起' : '展开'}更多配置`}
        aria-expanded={expanded}
        onClick={onToggle}
      >
        <SlidersHorizontal size={18} aria-hidden />
        <span className={styles.moreText}>
          <strong>
            更多配置
            <em className={styles.tag}>可选微调</em>
          </strong>
          <span className={styles.summary}>渠道选择 · 公海分组 · 补充筛选 · 内容模板 · 通知配置</span>
        </span>
        <span className={styles.moreEnd}>
          {expanded ? '收起' : '展开设置'}
          <Chevron size={16} aria-hidden />
        </span>
      </button>
      {expanded ? (
        <>
          {children}
          <div className={styles.moreFoot}>
            {onRestoreDefaults && !readOnly ? (
              <Button tone="quiet" size="small" onClick={onRestoreDefaults}>
                恢复默认值
              </Button>
            ) : null}
            <Button tone="quiet" size="small" onClick={onToggle}>
              收起更多配置
            </Button>
          </div>
        </>
      ) : null}
    </div>
  );
}
