import { PendingPart } from '../../pending/PendingPart';
import type { ScheduleSettingsFormProps } from '../props';

export const ScheduleSettingsForm = (_: ScheduleSettingsFormProps) => <PendingPart title="自动运行设置" />;
