import { memo } from 'react';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { useAgentContext } from '../../store';
import { ScheduleSettingsForm } from './ScheduleSettingsForm';

/** The schedule of the agent in the editor, once it is loaded. */
export const OpenAgentSchedule = memo(function OpenAgentSchedule() {
  const schedule = useAgentContext((state) => state.editor?.values.schedule);
  const isLoading = useAgentContext((state) => state.editor?.isScheduleLoading);
  const agentId = useAgentContext((state) => state.editor?.recordId ?? null);
  const isReadOnly = useAgentContext((state) => state.editor?.isReadOnly ?? false);
  const submitAttempted = useAgentContext((state) => state.editor?.scheduleSubmitAttempted ?? false);
  const update = useAgentContext((state) => state.updateScheduleForm);
  const retry = useAgentContext((state) => state.retrySchedule);
  if (isLoading) return <LoadingComponent isModal={false} displayText="自动运行设置加载中..." />;
  if (!schedule) return <LoadFailure text="获取自动运行设置失败，保存不会改动原来的设置" onRetry={retry} />;
  return (
    <ScheduleSettingsForm
      form={schedule}
      onChange={update}
      agentId={agentId}
      showErrors={submitAttempted}
      readOnly={isReadOnly}
    />
  );
});
