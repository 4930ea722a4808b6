import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import {
  clampOutreachPoolCapacity,
  OUTREACH_POOL_CAPACITY_MAX,
  OUTREACH_POOL_CAPACITY_MIN,
} from '../../../model/pool-capacity';
import { Hint } from '../../parts/Hint';
import type { OutreachTargetingSectionProps } from '../props';
import styles from './targeting.module.css';

const POOL_UPGRADE_TIER_LABELS: readonly string[] = ['基础版', '标准版', '无权益'];
const EXCLUSIVITY_RULE =
  '启用公司独占规则：当助手将一家公司加入触达池后，其他助手不能同时触达该公司，避免重复打扰。';

function formatLimit(limit: number | null, tier: string): string {
  if (limit === null) return `最大同时触达 ${OUTREACH_POOL_CAPACITY_MAX} 条线索。`;
  if (limit <= 0) return '当前会员权益不可用，暂无法新增公司入池。';
  return `当前会员等级${tier ? `（${tier}）` : ''}上限 ${limit} 家。`;
}

/** Reads the digits of the input; null if there are none. "0" becomes the minimum. */
function parseCapacity(text: string): number | null {
  const digits = text.replaceAll(/\D/g, '');
  return digits ? clampOutreachPoolCapacity(Number(digits), OUTREACH_POOL_CAPACITY_MIN) : null;
}

type PoolCapacityFieldProps = Pick<
  OutreachTargetingSectionProps,
  | 'poolCapacity'
  | 'poolCapacityLimit'
  | 'poolTierLabel'
  | 'onPoolCapacityChange'
  | 'maxConcurrentError'
  | 'readOnly'
>;

/** The number of companies contacted at the same time, with the membership's limit. */
export function PoolCapacityField(props: PoolCapacityFieldProps) {
  const { poolCapacity, poolCapacityLimit = null, poolTierLabel: tier = '', readOnly = false } = props;
  const { maxConcurrentError: hasError = false } = props;
  const openMembershipCenter = useOpenMembershipCenter();
  return (
    <div data-field="schedule.pool_capacity">
      <GeneralFormField
        label="最大同时触达数"
        required
        readOnly={readOnly}
        hasError={hasError}
        helperText={
          <Hint>
            {EXCLUSIVITY_RULE}
            {formatLimit(poolCapacityLimit, tier)}
            {POOL_UPGRADE_TIER_LABELS.includes(tier) ? (
              <button
                type="button"
                className={styles.upgrade}
                aria-label="立即升级，打开会员中心"
                onClick={openMembershipCenter}
              >
                立即升级
              </button>
            ) : null}
          </Hint>
        }
      >
        <GeneralTextInput
          value={poolCapacity === null ? '' : String(poolCapacity)}
          keyboardType="number-pad"
          readOnly={readOnly}
          onChangeText={(text) => props.onPoolCapacityChange(parseCapacity(text))}
        />
      </GeneralFormField>
    </div>
  );
}
