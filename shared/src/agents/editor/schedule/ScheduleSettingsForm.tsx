import { useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { Switch } from '@/design/controls/checkbox';
import { isNativeMobile } from '@/platform/platform';
import { validateScheduleForm } from '../../model/schedule-validation';
import {
  countEnabledSchedules,
  countProjectedEnabledSchedules,
  SCHEDULE_LIMIT_BY_TIER,
} from '../../model/tier-limits';
import { useAgentContext } from '../../store';
import { useMemberLimits } from '../../use-member-limits';
import type { ScheduleSettingsFormProps } from '../props';
import styles from './schedule.module.css';
import { ScheduleFrequencySection } from './ScheduleFrequencySection';
import { ScheduleLimitExceededModal } from './ScheduleLimitExceededModal';
import { SchedulePushSection } from './SchedulePushSection';
import { useAgentSchedulePushPreference } from './use-push-preference';

/** When an agent runs automatically, and who receives the results. */
export function ScheduleSettingsForm(props: ScheduleSettingsFormProps) {
  const { form, onChange, agentId, showErrors = false, readOnly = false } = props;
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const allAgents = useAgentContext((state) => state.agents);
  // Administrators may also see a colleague's agents, which do not count towards their own limit.
  const agents = allAgents.filter(({ user_id }) => user_id === userId);
  const { tier, isTierKnown } = useMemberLimits();
  const openMembership = useOpenMembershipCenter();
  const push = useAgentSchedulePushPreference();
  const [isAtLimit, setAtLimit] = useState(false);
  const limit = SCHEDULE_LIMIT_BY_TIER[tier];
  const toggle = (enabled: boolean) => {
    if (enabled && isTierKnown && countProjectedEnabledSchedules(agents, agentId) > limit) setAtLimit(true);
    else onChange({ ...form, enabled });
  };
  // If the phone's setting cannot be read, it may be on: then a missing channel is no error.
  const appPushEnabled = push.enabled || push.reading.state === 'failed';
  const { fieldErrors } = validateScheduleForm(form, { appPushEnabled });
  const state = form.enabled ? '自动运行已启用' : '自动运行未开启';
  return (
    <div className={styles.form}>
      <div className={styles.status} data-on={form.enabled || undefined}>
        {readOnly ? (
          <span>{form.enabled ? '已开启' : '未开启'}</span>
        ) : (
          <>
            <span>{state}</span>
            <Switch label="自动运行" hidesLabel size="large" checked={form.enabled} onChange={toggle} />
          </>
        )}
      </div>
      {form.enabled ? (
        <>
          <ScheduleFrequencySection form={form} onChange={onChange} disabled={readOnly} />
          <SchedulePushSection
            form={form}
            onChange={onChange}
            disabled={readOnly}
            errors={showErrors ? fieldErrors : {}}
            appPush={isNativeMobile() ? push : undefined}
          />
        </>
      ) : null}
      <ScheduleLimitExceededModal
        visible={isAtLimit && !readOnly}
        used={countEnabledSchedules(agents)}
        limit={limit}
        memberType={tier}
        onClose={() => setAtLimit(false)}
        onUpgrade={() => {
          setAtLimit(false);
          openMembership();
        }}
      />
    </div>
  );
}
