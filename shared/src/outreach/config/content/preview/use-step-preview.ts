import { useState } from 'react';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { useOutreachBilingual, type OutreachBilingual } from '../../../bilingual';
import { previewOutreachEmail } from '../../../calls/drafts';
import type { OutreachEmailStep } from '../../../model/email-step';
import type { SequenceContext } from '../props';
import { previewRequest, stepHasPreviewableContent } from './preview-request';

interface Sample {
  /** Another one for each time that a mail is looked at: an answer for the mail before it changes nothing. */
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
  /** Subject and text, in the language that is shown. */
  subject: string;
  body: string;
  bilingual: OutreachBilingual;
  open: () => void;
  close: () => void;
  /** Writes one, and after that one that reads differently. */
  generate: () => void;
}

const noSample = (stepId: string | undefined): Sample => ({
  visit: {},
  stepId,
  isOpen: false,
  subject: '',
  body: '',
  hint: '',
  variant: 0,
});

/** An example of what the assistant makes of the selected mail. Edits leave it as it is until another one is asked for. */
export function useStepPreview(
  step: OutreachEmailStep | undefined,
  at: number,
  context: SequenceContext,
): StepPreview {
  const [state, setSample] = useState(() => noSample(step?.id));
  const [isGenerating, setGenerating] = useState(false);
  const sample = state.stepId === step?.id ? state : noSample(step?.id);
  if (sample !== state) setSample(sample);
  const { visit, variant, body } = sample;
  const bilingual = useOutreachBilingual([sample.subject, body]);

  const generate = async () => {
    if (!step || isGenerating) return;
    if (!stepHasPreviewableContent(step))
      return showGlobalToast('请先填写写作目标、内容要点或约束', 'warning');
    const wanted = body ? variant + 1 : variant;
    setGenerating(true);
    const response = await previewOutreachEmail(previewRequest(step, at, wanted, context));
    setGenerating(false);
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '预览生成失败，请稍后重试' });
    const { subject = '', body_text, sample_prospect: buyer } = response.data;
    const next = {
      subject,
      body: body_text,
      hint: `示例买家：${buyer.company_name ?? ''}（${buyer.contact_name ?? ''}）`,
      variant: wanted,
      isOpen: true,
    };
    setSample((now) => (now.visit === visit ? { ...now, ...next } : now));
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
