import { Sparkles } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import styles from './preview.module.css';
import type { StepPreview } from './use-step-preview';

export const StepPreviewTrigger = ({ preview }: { preview: StepPreview }) =>
  preview.isOpen ? null : (
    <Button size="small" className={styles.trigger} disabled={preview.isGenerating} onClick={preview.open}>
      {preview.isGenerating ? <Spinner size={14} /> : <Sparkles size={15} aria-hidden />}
      {preview.isGenerating ? '正在生成预览…' : preview.hasSample ? '查看 AI 预览' : '生成预览'}
    </Button>
  );
