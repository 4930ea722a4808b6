import { AgentTextField } from '../sections/AgentField';
import type { AgentSectionProps } from '../props';

export const AgentNameRow = (props: AgentSectionProps) => (
  <AgentTextField
    section={props}
    label="获客任务名称"
    field="name"
    required
    value={props.form.name}
    onChange={(name) => props.updateForm({ name })}
    placeholder="例如：北美LED照明客户挖掘助手"
  />
);
