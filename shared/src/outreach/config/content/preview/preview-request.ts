import { hasTemplate, stepHasStructuredAuthoring } from '../../../model/authoring-mode';
import type { OutreachEmailPreviewRequest } from '../../../model/config-draft';
import type { OutreachEmailStep } from '../../../model/email-step';
import type { SequenceContext } from '../props';

export const stepHasPreviewableContent = (step: OutreachEmailStep): boolean =>
  stepHasStructuredAuthoring(step) || !!step.goal?.trim() || hasTemplate(step);

export function buildPreviewRequest(
  step: OutreachEmailStep,
  index: number,
  variant: number,
  context: SequenceContext,
): OutreachEmailPreviewRequest {
  const { goal, tone, content_points, constraints, notes, source_template } = step;
  const { signature, company, sender, copyPolicy, targetingMode = 'fixed' } = context;
  const isByProfile = targetingMode === 'profile';
  return {
    step: {
      goal,
      tone,
      content_points,
      constraints,
      notes,
      ...(source_template === undefined ? {} : { source_template }),
    },
    signature,
    company: { company_name: company.company_name },
    sender: {
      sender_name: sender.sender_name,
      sender_title: sender.sender_title,
      value_props: sender.value_props,
    },
    ...(copyPolicy && { copy_policy: copyPolicy }),
    targeting_mode: targetingMode,
    target_products: isByProfile ? [] : [...(context.targetProducts ?? [])],
    target_profile_description: isByProfile ? (context.targetProfileDescription ?? '') : '',
    email_kind: index === 0 ? 'first' : 'follow_up',
    variant,
  };
}
