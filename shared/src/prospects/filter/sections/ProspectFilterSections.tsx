import { GeneralFormField } from '@/design/controls/field';
import { ALL_CONDITIONS, type FilterField, type ProspectAdvancedFilter } from '../model';
import type { FilterSources } from '../props';
import { ConditionInput } from './ConditionInput';
import { DateRangeRow } from './DateRangeRow';
import styles from './sections.module.css';
import { SubSection } from './SubSection';

interface ProspectFilterSectionsProps extends FilterSources {
  filter: ProspectAdvancedFilter;
  onChange: (changed: Partial<ProspectAdvancedFilter>) => void;
}

const SHOWN = ALL_CONDITIONS.filter(([, { control }]) => control !== 'switch');
/** The conditions by title. */
const SECTIONS = [...new Set(SHOWN.map(([, { title }]) => title))].map((title) => ({
  title,
  conditions: SHOWN.filter(([, condition]) => condition.title === title),
}));

/** The inputs of all conditions but switches, which are chips above the list. */
export function ProspectFilterSections({ filter, onChange, ...sources }: ProspectFilterSectionsProps) {
  const change = (field: FilterField) => (value: unknown) => onChange({ [field]: value });
  return (
    <div className={styles.sections}>
      {SECTIONS.filter(({ conditions }) => !conditions[0]?.[1].isHidden?.(sources)).map(
        ({ title, conditions }) => (
          <GeneralFormField key={title} label={title}>
            {conditions.map(([field, condition], index) => {
              const { part, control } = condition;
              if (control === 'range') {
                // The first condition renders both date fields, the second one nothing.
                const to = conditions[index + 1]?.[0];
                return to ? (
                  <DateRangeRow
                    key={field}
                    from={String(filter[field])}
                    to={String(filter[to])}
                    onChangeFrom={change(field)}
                    onChangeTo={change(to)}
                  />
                ) : null;
              }
              const input = (
                <ConditionInput
                  key={field}
                  condition={condition}
                  value={filter[field]}
                  sources={sources}
                  onChange={change(field)}
                />
              );
              return part ? (
                <SubSection key={field} title={part}>
                  {input}
                </SubSection>
              ) : (
                input
              );
            })}
          </GeneralFormField>
        ),
      )}
    </div>
  );
}
