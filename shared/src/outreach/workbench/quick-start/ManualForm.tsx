import { PanelLeftClose, PanelLeftOpen, Sparkles, X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Button } from '@/design/controls/button';
import { useQuickStartContext, useQuickStartState } from './context';
import { DraftFields } from './DraftFields';
import styles from './quick-start.module.css';

/** The form for a manual setup; slides in next to the source options. */
export function ManualForm() {
  const { quickStart, layout } = useQuickStartContext();
  const isOpen = useQuickStartState((state) => state.isFormOpen);
  const isFullWidth = useQuickStartState((state) => state.isSelectorCollapsed);
  const card = useRef<HTMLElement>(null);
  useEffect(() => {
    // In narrow layouts the form is below the button that opened it, or replaces it.
    if (!isOpen || layout === 'split') return;
    // If the form has replaced the button, nothing is focused.
    if (document.activeElement === document.body) card.current?.focus({ preventScroll: true });
    card.current?.scrollIntoView({ block: 'start', behavior: 'smooth' });
  }, [isOpen, layout]);
  const placeText = isFullWidth ? '全宽配置中' : '已从右侧展开';
  return (
    <section
      ref={card}
      tabIndex={-1}
      data-sw-ring="none"
      className={styles.form}
      data-open={isOpen || undefined}
      aria-label="手动填写"
    >
      <header>
        <h2>c. 手动填写</h2>
        <span className={styles.pill}>{layout === 'overlay' ? '手动填写' : placeText}</span>
        <div>
          {layout === 'overlay' ? null : (
            <Button
              size="small"
              tone="quiet"
              Icon={isFullWidth ? PanelLeftOpen : PanelLeftClose}
              onClick={quickStart.toggleSelector}
            >
              {isFullWidth ? '展开开启方式' : '收起左侧'}
            </Button>
          )}
          <Button size="small" tone="quiet" data-flush-right Icon={X} onClick={quickStart.closeForm}>
            收起表单
          </Button>
        </div>
      </header>
      <DraftFields />
      <footer>
        <p>未填邮箱也可先生成触达计划，发信前必配</p>
        <Button tone="primary" Icon={Sparkles} onClick={() => void quickStart.submit()}>
          生成触达计划
        </Button>
      </footer>
    </section>
  );
}
