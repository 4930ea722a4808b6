import { RefreshCw, X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { OutreachBilingualSegments } from '../../../bilingual';
import { hasTemplate, stepHasStructuredAuthoring } from '../../../model/authoring-mode';
import type { OutreachEmailStep } from '../../../model/email-step';
import { stepHasPreviewableContent } from './preview-request';
import styles from './preview.module.css';
import type { StepPreview } from './use-step-preview';

/** The generated example of a mail, beside its instructions. */
export function StepPreviewPanel({ step, preview }: { step: OutreachEmailStep; preview: StepPreview }) {
  const { isGenerating, hasSample, subject, body, hint } = preview;
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    // In narrow drawers the panel is below the fields and may be out of view.
    panel.current?.scrollIntoView?.({ block: 'nearest', behavior: 'smooth' });
  }, []);
  return (
    <aside ref={panel} className={styles.panel} aria-label="AI 效果预览">
      <div className={styles.head}>
        <h4>
          <i aria-hidden />
          实时 AI 效果预览 (单封渲染示例)
        </h4>
        <IconButton Icon={X} label="收起预览" onClick={preview.close} />
      </div>
      <div className={styles.tools}>
        {hasSample ? <OutreachBilingualSegments bilingual={preview.bilingual} /> : null}
        <Button
          size="small"
          disabled={isGenerating || !stepHasPreviewableContent(step)}
          onClick={preview.generate}
        >
          {isGenerating ? <Spinner size={13} /> : <RefreshCw size={13} aria-hidden />}
          {body ? '换一封' : '生成预览'}
        </Button>
      </div>
      {hint ? <p className={styles.hint}>{hint}</p> : null}
      {subject ? <p className={styles.subject}>Subject: {subject}</p> : null}
      <div className={styles.mail} aria-live="polite">
        {isGenerating
          ? '正在生成预览…'
          : body || '填写邮件目标和内容要点后，点击「生成预览」查看 AI 示例（不扣费）。'}
      </div>
      {hasTemplate(step) && !stepHasStructuredAuthoring(step) ? (
        <p className={styles.hint}>当前步骤仍是旧版完整范文，建议改成结构化要点后预览效果更好。</p>
      ) : null}
    </aside>
  );
}
