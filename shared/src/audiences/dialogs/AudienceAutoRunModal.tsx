import { useRef, useState } from 'react';
import { hasResultNotices } from '@/agents/calls/push-preferences';
import { agentToForm } from '@/agents/model/agent-form';
import type { AcquisitionAgent } from '@/agents/model/record';
import { validateScheduleForm } from '@/agents/model/schedule-validation';
import { ScheduleSettingsForm } from '@/agents/shared-parts';
import { useAgentStore } from '@/agents/store';
import { useAllowedForm } from '@/agents/use-member-limits';
import { toUserMessage } from '@/core/errors';
import { useRecordForm } from '@/core/forms/use-record-form';
import { Button } from '@/design/controls/button';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { DialogCancel, FormDialog } from '@/design/controls/modal';
import { scrollToFirstError } from '@/design/controls/scroll/scroll-to-error';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { saveConditions } from '../changes';
import styles from './auto-run.module.css';
import { useScheduleForm, type ScheduleValues } from './use-schedule-form';

interface Props {
  agent: AcquisitionAgent;
  onClose: () => void;
  onSaved: () => void;
}

const NOT_LOADED: ScheduleValues = { timetable: null };
/** Applied as the user's edit once the schedule is loaded. */
const TURNED_ON = { timetable: { enabled: true } };

/**
 * Turns on automatic runs. Opens enabled, with the saved times and channels. The form checks the membership's limit only when the
 * user presses its switch; the service checks it when they are saved.
 */
export function AudienceAutoRunModal({ agent, onClose, onSaved }: Props) {
  const recordForm = useRecordForm(() => ({ values: NOT_LOADED, saved: NOT_LOADED, restored: TURNED_ON }));
  const schedule = useScheduleForm(agent.id, recordForm);
  const { value: form } = schedule;
  const agentStore = useAgentStore();
  const stored = agentToForm(agent);
  const shown = useAllowedForm(stored);
  const [isSaving, setSaving] = useState(false);
  const [showsErrors, setShowsErrors] = useState(false);
  const fields = useRef<HTMLDivElement>(null);

  async function save(): Promise<void> {
    if (!form || isSaving) return;
    setSaving(true);
    if (!validateScheduleForm(form, { appPushEnabled: await hasResultNotices() }).isValid) {
      setSaving(false);
      setShowsErrors(true);
      return void scrollToFirstError(fields.current);
    }
    // Runs use the stored number of companies, which may be above the one that the audience's form shows.
    const { run } = shown.prompt_slots;
    if (form.enabled && shown !== stored && !(await saveConditions(agentStore, agent.id, { run })))
      return setSaving(false);
    // The switch is saved as shown, even if another device has just changed it.
    const response = await schedule.save({ forced: { enabled: form.enabled } });
    setSaving(false);
    // Another device has changed a field that the user has changed too; a notice asks him to look at it before saving.
    if (!response) return;
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '自动找客设置保存失败' });
    showGlobalToast(response.data.enabled ? '自动找客已开启' : '自动找客设置已保存', 'success');
    onSaved();
    onClose();
  }
  return (
    <FormDialog
      visible
      onClose={onClose}
      title="自动找客"
      width={560}
      maxBodyHeight={560}
      head={
        <p className={styles.about}>
          开启后按设定的时间自动找一批客户，结果直接进这个客群；开始前不会再逐次确认。
        </p>
      }
      foot={
        <>
          <DialogCancel />
          <Button
            tone="primary"
            className={styles.save}
            disabled={!form || isSaving}
            aria-busy={isSaving || undefined}
            onClick={() => void save()}
          >
            {isSaving ? <Spinner size={16} color="#fff" /> : '保存并开启'}
          </Button>
        </>
      }
    >
      {form ? (
        <div ref={fields} className={styles.form}>
          <ScheduleSettingsForm
            form={form}
            onChange={schedule.change}
            agentId={agent.id}
            showErrors={showsErrors}
          />
          <p className={styles.hint}>
            每批的客户数沿用任务里「每次找几家」的设置；小鱼干按实际找到的客户扣除。
          </p>
        </div>
      ) : (
        <div className={styles.waiting}>
          {schedule.failure ? (
            <LoadFailure
              fills
              text={toUserMessage(schedule.failure, { fallback: '自动找客设置加载失败' }).message}
              onRetry={schedule.retry}
            />
          ) : (
            <Spinner size={24} />
          )}
        </div>
      )}
    </FormDialog>
  );
}
