import { GeneralTextInput } from '@/design/controls/field';
import { AGENT_PRIORITY_ROWS, DEFAULT_AGENT_PRIORITY } from '../../model/options';
import { AgentFormCollapsibleSection } from '../frame/AgentFormCollapsibleSection';
import type { AgentPrioritySectionProps } from '../props';
import styles from './sections.module.css';

/** The rule for each follow-up priority. */
export function AgentPrioritySection({ form, updateForm, readOnly = false }: AgentPrioritySectionProps) {
  const { priority = DEFAULT_AGENT_PRIORITY } = form.prompt_slots;
  return (
    <AgentFormCollapsibleSection title="跟进等级规则">
      <div className={styles.grades}>
        <small>标签</small>
        <small>含义</small>
        {AGENT_PRIORITY_ROWS.map(({ key, label, color }) => (
          <div key={key} className={styles.grade}>
            <span data-color={color}>{label}</span>
            <GeneralTextInput
              value={priority[key] ?? ''}
              onChangeText={(text) => updateForm({ prompt_slots: { priority: { [key]: text } } })}
              placeholder={DEFAULT_AGENT_PRIORITY[key]}
              accessibilityLabel={`${label}的含义`}
              readOnly={readOnly}
            />
          </div>
        ))}
      </div>
    </AgentFormCollapsibleSection>
  );
}
