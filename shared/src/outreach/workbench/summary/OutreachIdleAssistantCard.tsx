import { ArrowRight, CirclePlay, Clock } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { AgentAvatar } from '@/design/icons-product';
import { resolveOutreachAvatarId } from '../../model/assistant-avatar';
import { outreachResumeBlockMessage } from '../../model/resume-block';
import { formatOutreachWorkHoursDetail } from '../../model/work-hours';
import { DEFAULT_WORKDAYS, OUTREACH_WEEKDAY_CHIP_ORDER } from '../../model/workdays';
import { useWorkSwitch } from '../../parts/use-work-switch';
import { OutreachAssistantStatusPill } from '../../shared-parts';
import styles from './idle-card.module.css';
import type { OutreachIdleAssistantCardProps } from './props';

/** Explains why an assistant is idle today and how to change that. */
export function OutreachIdleAssistantCard(props: OutreachIdleAssistantCardProps) {
  const { agent, workState, onResume, onEditSchedule, canEdit } = props;
  const { openDialog, dialog, isBusy } = useWorkSwitch({
    enabled: false,
    toggle: () => onResume(agent.id, true),
    resumeHint: outreachResumeBlockMessage(agent.prompt_slots),
  });
  const schedule = agent.prompt_slots?.schedule ?? {};
  const workdays = schedule.workdays?.length ? schedule.workdays : DEFAULT_WORKDAYS;
  return (
    <section className={styles.card} aria-label={agent.name}>
      <header>
        <span className={styles.avatar}>
          <AgentAvatar
            size={48}
            borderRadius={12}
            name={agent.name}
            avatarUrl={resolveOutreachAvatarId(agent)}
          />
          <span aria-hidden>💤</span>
        </span>
        <h4 title={agent.name}>{agent.name}</h4>
        <OutreachAssistantStatusPill state={workState} />
      </header>
      {workState === 'paused' && canEdit ? (
        <Button tone="primary" Icon={CirclePlay} disabled={isBusy} onClick={openDialog}>
          恢复工作
        </Button>
      ) : null}
      {workState === 'resting' ? (
        <div className={styles.schedule}>
          <ul aria-label="工作日">
            {OUTREACH_WEEKDAY_CHIP_ORDER.map(({ value, label }) => (
              <li key={value} data-on={workdays.includes(value) || undefined}>
                {label}
              </li>
            ))}
          </ul>
          <p>
            <Clock size={14} aria-hidden />
            工作时间
            <span>{formatOutreachWorkHoursDetail(schedule) ?? '未设置'}</span>
          </p>
          {canEdit && onEditSchedule ? (
            <Button size="small" onClick={onEditSchedule}>
              修改排班
              <ArrowRight size={14} aria-hidden />
            </Button>
          ) : null}
        </div>
      ) : null}
      {dialog}
    </section>
  );
}
