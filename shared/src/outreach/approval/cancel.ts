import type { ApiResult } from '@/core/http';
import { signalOutreachRejectStep } from '../calls/workflows';
import type { OutreachPlanCard } from '../model/plan';
import { isCancelledPlanStep } from '../model/step-status';
import { checkKey, decide, explainFailure, findInPlan } from './decide';

export async function cancelPlanApprovalStep(card: OutreachPlanCard, stepKey: string): Promise<ApiResult> {
  const key = stepKey.trim();
  const step = { step_key: key };
  const cancel = async () => {
    const response = await signalOutreachRejectStep(
      card.workflow_id ?? '',
      key,
      'user cancelled step from product UI',
      {
        ...findInPlan(card, (steps) =>
          steps.find((current) => current.step_key === key && isCancelledPlanStep(current)),
        ),
        isCostly: false,
      },
    );
    return response.error === undefined ? response : explainFailure(response, '取消步骤失败');
  };
  return checkKey(step) ?? decide('cancel', card, [step], cancel);
}
