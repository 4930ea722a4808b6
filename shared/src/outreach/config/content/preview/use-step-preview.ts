import { useState } from 'react';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { useOutreachBilingual, type OutreachBilingual } from '../../../bilingual';
import { previewOutreachEmail } from '../../../calls/drafts';
import type { OutreachEmailStep } from '../../../model/email-step';
import type { SequenceContext } from '../props';
import { buildPreviewRequest, stepHasPreviewableContent } from './preview-request';

interface Sample {
  /** Identifies this opening of the mail; responses for an earlier one are ignored. */
  visit: object;
  stepId: string | undefined;
  isOpen: boolean;
  subject: string;
  body: string;
  hint: string;
  variant: number;
}

export interface StepPreview {
  isOpen: boolean;
  isGenerating: boolean;
  hasSample: boolean;
  hint: string;
  /** Subject and text in the selected language. */
  subject: string;
  body: string;
  bilingual: OutreachBilingual;
  open: () => void;
  close: () => void;
  /** Generates an example; further calls generate another version. */
  generate: () => void;
}

const createEmptySample = (stepId: string | undefined): Sample => ({
  visit: {},
  stepId,
  isOpen: false,
  subject: '',
  body: '',
  hint: '',
  variant: 0,
});

/** Generates an example of the selected mail. Edits do not change it until the next `generate`. */
export function useStepPreview(
  step: OutreachEmailStep | undefined,
  index: number,
  context: SequenceContext,
  /** Adds texts that the user has typed but not added himself. */
  withTypedTexts: (step: OutreachEmailStep) => OutreachEmailStep,
): StepPreview {
  const [state, setSample] = useState(() => createEmptySample(step?.id));
  const [isGenerating, setGenerating] = useState(false);
  const sample = state.stepId === step?.id ? state : createEmptySample(step?.id);
  if (sample !== state) setSample(sample);
  const { visit, variant, body } = sample;
  const bilingual = useOutreachBilingual([sample.subject, body]);

  const generate = async () => {
    if (!step || isGenerating) return;
    const mail = withTypedTexts(step);
    if (!stepHasPreviewableContent(mail))
      return showGlobalToast('请先填写写作目标、内容要点或约束', 'warning');
    const nextVariant = body ? variant + 1 : variant;
    setGenerating(true);
    const response = await previewOutreachEmail(buildPreviewRequest(mail, index, nextVariant, context));
    setGenerating(false);
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '预览生成失败，请稍后重试' });
    const { subject, body_text, sample_prospect: buyer } = response.data;
    const next = {
      subject,
      body: body_text,
      hint: `示例买家：${buyer.company_name ?? ''}（${buyer.contact_name ?? ''}）`,
      variant: nextVariant,
      isOpen: true,
    };
    setSample((current) => (current.visit === visit ? { ...current, ...next } : current));
  };

  const hasSample = !!(sample.subject || body);
  const show = (isOpen: boolean) => setSample({ ...sample, isOpen });
  const [subject = '', text = ''] = bilingual.rows;
  return {
    isOpen: sample.isOpen,
    isGenerating,
    hasSample,
    hint: sample.hint,
    subject,
    body: text,
    bilingual,
    open: () => (hasSample ? show(true) : void generate()),
    close: () => show(false),
    generate: () => void generate(),
  };
}
