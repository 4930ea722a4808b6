import { useToast } from '@/design/theme';
import { recipientOf } from '../../approval/plan-steps';
import type { OutreachPlanStep } from '../../model/plan';
import { findReaddressedStep, findUnfinished, isRewritten } from '../drafts/edits';
import type { usePlanDrafts } from '../drafts/use-plan-drafts';
import type { useExpandedRows } from './use-expanded-rows';

/**
 * Returns a function that tells whether mails can be approved as they are. If not, it expands the mail in question and
 * explains why.
 */
export function useApprovalCheck(
  { drafts, pictureUploads, change }: ReturnType<typeof usePlanDrafts>,
  rows: ReturnType<typeof useExpandedRows>,
) {
  const toast = useToast();
  return (steps: readonly OutreachPlanStep[]): boolean => {
    const unfinished = findUnfinished(steps, drafts, pictureUploads);
    if (unfinished) {
      if (unfinished.key) rows.expand(unfinished.key);
      toast.warning(unfinished.text);
      return false;
    }
    // The edited text may greet the former recipient.
    const readdressed = findReaddressedStep(steps, drafts);
    if (readdressed?.step_key) {
      rows.expand(readdressed.step_key);
      // A second approval confirms the new recipient.
      change(readdressed.step_key, { to: recipientOf(readdressed) });
      toast.warning('收件人已更换，请看过你修改的邮件后再批准');
      return false;
    }
    const unseenKeys = steps
      .filter((step) => isRewritten(step, drafts[step.step_key ?? '']))
      .map(({ step_key = '' }) => step_key)
      .filter((key) => !rows.isExpanded(key));
    for (const key of unseenKeys) rows.expand(key);
    if (unseenKeys.length) toast.warning('小助手改写了你修改过的邮件，请看过后再批准');
    return !unseenKeys.length;
  };
}
