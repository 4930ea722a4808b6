import { GeneralFormField } from '@/design/controls/field';
import { ALL_CONDITIONS, type ProspectAdvancedFilter } from '../model';
import type { FilterSources } from '../props';
import { ConditionInput } from './ConditionInput';
import styles from './sections.module.css';
import { SubSection } from './SubSection';

interface ProspectFilterSectionsProps extends FilterSources {
  filter: ProspectAdvancedFilter;
  onChange: (change: Partial<ProspectAdvancedFilter>) => void;
}

/** Switches are only chips above the list. */
const WITH_INPUT = ALL_CONDITIONS.filter(([, { control }]) => control !== 'switch');
const SECTIONS = [...new Set(WITH_INPUT.map(([, { title }]) => title))].map((title) => ({
  title,
  conditions: WITH_INPUT.filter(([, condition]) => condition.title === title),
}));

/** The inputs of the conditions; those with the same title share a field. */
export const ProspectFilterSections = ({ filter, onChange, ...sources }: ProspectFilterSectionsProps) => (
  <div className={styles.sections}>
    {SECTIONS.filter(
      ({ conditions }) => !conditions.some(([, condition]) => condition.isHidden?.(sources)),
    ).map(({ title, conditions }) => (
      <GeneralFormField key={title} label={title}>
        {conditions.map(([field, condition]) => {
          const input = (
            <ConditionInput
              key={field}
              condition={condition}
              value={filter[field]}
              sources={sources}
              onChange={(value) => onChange({ [field]: value })}
            />
          );
          return condition.part ? (
            <SubSection key={field} title={condition.part}>
              {input}
            </SubSection>
          ) : (
            input
          );
        })}
      </GeneralFormField>
    ))}
  </div>
);
