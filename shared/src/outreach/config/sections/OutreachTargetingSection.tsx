import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { TargetingModeSwitch } from '../parts/TargetingModeSwitch';
import { OutreachFormSection } from './OutreachFormSection';
import type { OutreachTargetingSectionProps } from './props';
import { FixedConditions } from './targeting/FixedConditions';
import { PoolCapacityField } from './targeting/PoolCapacityField';
import { PoolFlow } from './targeting/PoolFlow';
import styles from './targeting/targeting.module.css';

const PROFILE_HINT = '描述当前小助手聚焦于触达哪一类客户，例如：国家地区、目标营销的产品、公司类型等条件。';
const PROFILE_EXAMPLE =
  '例如：北美地区的LED照明进口商或批发商，需有可联系邮箱，年采购额不低于50万美元，优先考虑有独立品牌或工程采购业务的公司';

const toValidId = (id: number | null | undefined) => (id && id > 0 ? id : null);

/** Filters the companies that an assistant writes to and limits their number. */
export function OutreachTargetingSection(props: OutreachTargetingSectionProps) {
  const { targeting, onUpdateTargeting, readOnly = false, hideProfileInput = false } = props;
  const { profileError = false } = props;
  const seaGroupId = toValidId(props.seaGroupId);
  const showsConditions = hideProfileInput || targeting.mode === 'fixed';
  const modeSwitch = hideProfileInput ? null : (
    <div className={styles.mode}>
      <TargetingModeSwitch
        mode={targeting.mode}
        disabled={readOnly}
        onChange={(mode) => onUpdateTargeting({ mode })}
      />
    </div>
  );
  const capacity = <PoolCapacityField {...props} />;
  return (
    <OutreachFormSection
      step={props.stepNumber ?? 3}
      hasError={props.hasError ?? false}
      {...(hideProfileInput
        ? {
            title: '触达对象补充筛选',
            description: '可选按国家地区、公司类型、联系人与触达上限补充筛选条件；上方核心画像已生效。',
          }
        : {
            title: '触达对象',
            description: '选择作为待送达客户公海的范围，配置助手筛选和进入触达池的条件。',
          })}
    >
      {props.hideFlowPreview ? null : (
        <PoolFlow
          seaName={props.seaGroupName?.trim() || '公海'}
          seaGroupId={seaGroupId}
          seaGroupTotal={props.seaGroupTotal}
          poolName={props.poolName?.trim() || '触达池'}
          agentId={toValidId(props.poolAgentId)}
          poolTotal={props.poolTotal}
          readOnly={readOnly}
        />
      )}
      {showsConditions ? (
        <>
          {modeSwitch}
          <FixedConditions
            targeting={targeting}
            seaGroupId={seaGroupId}
            offersAllWithoutGroup={hideProfileInput}
            readOnly={readOnly}
            onChange={onUpdateTargeting}
          />
          {capacity}
        </>
      ) : (
        <>
          {capacity}
          {modeSwitch}
          <GeneralFormField
            label="触达池画像"
            required
            readOnly={readOnly}
            hasError={profileError}
            helperText={PROFILE_HINT}
          >
            <GeneralTextInput
              multiline
              autoGrow
              numberOfLines={4}
              minHeight={104}
              value={props.targetProfileDescription}
              placeholder={PROFILE_EXAMPLE}
              readOnly={readOnly}
              onChangeText={(text) => props.onUpdateProspect({ target_profile_description: text })}
            />
          </GeneralFormField>
        </>
      )}
    </OutreachFormSection>
  );
}
