import { BookOpen } from 'lucide-react';
import { loadedData } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { useQuickStartContext, useQuickStartState } from './context';
import type { QuickStartSource } from './draft';
import { MailboxMissing } from './MailboxMissing';
import { startOptions, type OptionAction } from './options';
import styles from './quick-start.module.css';

/** The three source options and the action of the selected one. */
export function SourceChooser({ isFormShown }: { isFormShown: boolean }) {
  const { quickStart, sources, layout, goAcquire, openScope } = useQuickStartContext();
  const { readiness } = sources;
  const selectedOption = useQuickStartState((state) => state.option) ?? 'kb';
  const draft = useQuickStartState((state) => state.draft);
  const options = startOptions({
    readiness: loadedData(readiness) ?? (readiness.state === 'failed' ? 'failed' : undefined),
    draft,
    layout,
    isFormShown,
  });
  const footer = options.find(({ key }) => key === selectedOption)?.footer;

  const runAction = (action: OptionAction, source: QuickStartSource) => {
    const handlers: Record<OptionAction, () => void> = {
      knowledge: () => navigation.navigate(NAVIGATION_ROUTES.KNOWLEDGE_BASE),
      acquire: goAcquire,
      scope: () => {
        quickStart.choose(source);
        openScope();
      },
      form: quickStart.openForm,
      generate: () => {
        if (source !== 'manual') void quickStart.generate(source);
      },
      submit: () => void quickStart.submit(),
      retry: () => void readiness.retry(),
    };
    handlers[action]();
  };
  const hasScope = draft.companyBasicIds.length + draft.seaGroupIds.length > 0;
  return (
    <section className={styles.chooser} aria-label="选择开启方式">
      <header>
        <BookOpen size={18} aria-hidden />
        <h2>选择开启方式</h2>
        <span className={styles.pill}>三种方式任选</span>
      </header>
      <p className={styles.note}>
        可由 AI 基于企业档案或当前潜客自动生成配置预览，也可选择「手动填写」在右侧展开表单
      </p>
      <div role="radiogroup" aria-label="开启方式" className={styles.options}>
        {options.map((option) => {
          const { key, link } = option;
          // Also highlights the way to the first companies, and companies that the user has chosen.
          const isHighlighted =
            key === selectedOption || link.action === 'acquire' || (link.action === 'scope' && hasScope);
          return (
            <div key={key} className={styles.option} data-chosen={key === selectedOption || undefined}>
              <label data-muted={option.isMuted || undefined}>
                <input
                  type="radio"
                  name="quick-start-source"
                  checked={key === selectedOption}
                  onChange={() => quickStart.choose(key)}
                  onClick={() => {
                    // Selecting it again does not call `onChange`, but the form may have been closed since.
                    if (key === 'manual' && key === selectedOption) quickStart.openForm();
                  }}
                />
                <strong>{option.title}</strong>
                <em data-warning={option.isWarning || undefined}>{option.badge}</em>
                <span>{option.description}</span>
              </label>
              <button
                type="button"
                data-highlighted={isHighlighted || undefined}
                onClick={() => runAction(link.action, key)}
              >
                {link.label}
              </button>
            </div>
          );
        })}
      </div>
      <MailboxMissing text="暂未连接发信邮箱也可先生成触达计划，发信前必配。" action="绑定邮箱" />
      {footer ? (
        <footer>
          <Button
            tone={footer.isSoft ? 'plain' : 'primary'}
            onClick={() => runAction(footer.action, selectedOption)}
          >
            {footer.label}
          </Button>
          <p>{footer.caption}</p>
        </footer>
      ) : null}
    </section>
  );
}
