import { Clock, Coffee, Zap } from 'lucide-react';
import { GeneralFormField } from '@/design/controls/field';
import { toggleItem } from '@/platform/toggle-item';
import { WORKDAY_OPTIONS } from '../../model/workdays';
import { ChoiceCard, ChoiceCards } from '../parts/ChoiceCard';
import { ChoiceChips } from '../parts/ChoiceChips';
import { WorkHoursFields } from '../parts/WorkHoursFields';
import styles from './execution/execution.module.css';
import { NotificationFields } from './execution/NotificationFields';
import { OutreachFormSection } from './OutreachFormSection';
import type { OutreachExecutionSectionProps } from './props';

/** Notifications, approval mode and working hours. */
export function OutreachExecutionSection(props: OutreachExecutionSectionProps) {
  const { schedule, settings, onUpdateSchedule, readOnly = false, workHoursError = false } = props;
  const { hideApprovalCards = false, hideWorkSchedule = hideApprovalCards } = props;
  return (
    <OutreachFormSection
      step={props.stepNumber ?? 5}
      hasError={props.hasError ?? false}
      title={hideWorkSchedule ? '通知配置' : '执行策略'}
      description={
        hideWorkSchedule ? '配置任务进度与客户回复的消息提醒渠道。' : '设置小助手的工作时间与审批模式。'
      }
    >
      {hideApprovalCards ? null : (
        <GeneralFormField label="审批模式" helperText="决定触达计划是否需要人工确认后再执行。">
          <ChoiceCards>
            <ChoiceCard
              active={schedule.execution_mode === 'full_auto'}
              title="全自动"
              description="生成计划并直接发送，无需人工干预。适合规模化触达。"
              Icon={Zap}
              disabled={readOnly}
              onPress={() => onUpdateSchedule?.({ execution_mode: 'full_auto' })}
            />
            <ChoiceCard
              active={schedule.execution_mode === 'semi_auto'}
              title="半自动"
              description="生成触达计划后，需人工审核确认后方可发送。适合精细化运营。"
              Icon={Coffee}
              tone="yellow"
              disabled={readOnly}
              onPress={() => onUpdateSchedule?.({ execution_mode: 'semi_auto' })}
            />
          </ChoiceCards>
        </GeneralFormField>
      )}
      <NotificationFields
        notification={settings.notification}
        readOnly={readOnly}
        emailError={props.notificationEmailError ?? false}
        wecomError={props.notificationWecomError ?? false}
        onChange={(notification) => props.onUpdateSettings({ notification })}
      />
      {hideWorkSchedule ? null : (
        <div className={styles.schedule}>
          <GeneralFormField
            label="工作日"
            required
            readOnly={readOnly}
            hasError={props.workdayError ?? false}
          >
            <ChoiceChips
              tall
              fills
              choices={WORKDAY_OPTIONS}
              chosen={schedule.workdays}
              disabled={readOnly}
              onPress={(day) => onUpdateSchedule?.({ workdays: toggleItem(schedule.workdays, day) })}
            />
          </GeneralFormField>
          <WorkHoursFields
            workHours={schedule.work_hours}
            timezone={schedule.timezone}
            readOnly={readOnly}
            hasError={workHoursError}
            onChangeWorkHours={(work_hours) => onUpdateSchedule?.({ work_hours })}
            onChangeTimezone={(timezone) => onUpdateSchedule?.({ timezone })}
          />
          <p className={styles.caption}>
            <Clock size={13} aria-hidden />
            按开始时间与工作时长自动生成执行时间窗。
          </p>
        </div>
      )}
    </OutreachFormSection>
  );
}
