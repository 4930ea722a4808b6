import { CircleHelp } from 'lucide-react';
import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { PointsCoin } from '@/design/icons-product';
import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';
import { AGENT_PRICING_URL } from '../../model/run-cost';
import styles from './frame.module.css';

interface Props {
  /** The points that one run costs at most. */
  estimatedConsumption: number;
  showPricingHint?: boolean;
}

export function AgentRunConsumptionBar({ estimatedConsumption, showPricingHint = false }: Props) {
  const openUrl = useOpenExternalUrl();
  const isFree = isAgentRunFreePeriod();
  return (
    <div className={styles.cost}>
      <p>
        预计每次执行消耗
        <PointsCoin size={16} />
        {isFree ? (
          <>
            <s>{estimatedConsumption}</s>
            <b>→ 0</b>
            公测阶段限时免费
          </>
        ) : (
          <b>{estimatedConsumption}</b>
        )}
      </p>
      {showPricingHint ? (
        <p>
          <CircleHelp size={14} aria-hidden />
          详情查看
          <button type="button" onClick={() => openUrl(serviceWebAddress(AGENT_PRICING_URL))}>
            小鱼干消耗规则
          </button>
        </p>
      ) : null}
    </div>
  );
}
