import { ChevronDown, ChevronsRight, ChevronUp } from 'lucide-react';
import { Fragment, useState, type ReactNode } from 'react';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { AgentAvatar } from '@/design/icons-product/AgentAvatar';
import { useDrafts } from '../parts/use-drafts';
import { SIGNATURE_PATH, type KbPreviewCompareModel, type KbPreviewSection } from './compare';
import type { KbPreviewEditState } from './edits';
import { FieldControl } from './FieldControl';
import styles from './kb-draft.module.css';
import { StepsPanel } from './StepsPanel';

const SECTION_META = {
  targeting: {
    title: '触达对象',
    description: '选择作为待触达客户公海池的范围，配置小助手转移到触达池的条件。',
  },
  content_template: {
    title: '内容模板',
    description:
      '配置给客户的邮件内容。把每封信的语气和要点定好，小助手会根据沟通进展、客户情况生成邮件内容。',
  },
};

interface OutreachKbPreviewCompareProps {
  model: KbPreviewCompareModel;
  edits: KbPreviewEditState;
  onEditsChange: (edits: KbPreviewEditState) => void;
  /** Stacks both sides. */
  compact?: boolean;
}

/** Compares the current settings with the draft, side by side. The draft's side is editable. */
export function OutreachKbPreviewCompare(props: OutreachKbPreviewCompareProps) {
  const { model, edits, onEditsChange, compact = false } = props;
  const [collapsedIds, setCollapsedIds] = useState<readonly string[]>([]);
  const [activeStep, setActiveStep] = useState(0);
  const drafts = useDrafts();

  const renderSectionFields = (section: KbPreviewSection, isAfter: boolean): ReactNode => {
    if (section.kind === 'steps')
      return (
        <StepsPanel
          steps={isAfter ? edits.afterSteps : section.beforeSteps}
          active={activeStep}
          onSelect={setActiveStep}
          signature={isAfter ? String(edits.fields[SIGNATURE_PATH] ?? '') : section.signatureBefore}
          isAfter={isAfter}
          drafts={drafts}
          onChange={
            isAfter && section.stepsChanged
              ? (afterSteps) => onEditsChange({ ...edits, afterSteps })
              : undefined
          }
        />
      );
    return (
      <>
        {isAfter && section.note ? <p className={styles.note}>{section.note}</p> : null}
        {section.fields.map((field) => (
          <GeneralFormField key={field.key} label={field.label} readOnly={!isAfter}>
            <FieldControl
              field={field}
              value={isAfter ? (edits.fields[field.key] ?? field.after) : field.before}
              onChange={
                isAfter
                  ? (value) => onEditsChange({ ...edits, fields: { ...edits.fields, [field.key]: value } })
                  : undefined
              }
            />
          </GeneralFormField>
        ))}
      </>
    );
  };
  const renderCard = (section: KbPreviewSection, isAfter: boolean) => (
    <PreviewFormSection
      {...SECTION_META[section.id]}
      isOpen={!collapsedIds.includes(section.id)}
      onToggle={() =>
        setCollapsedIds(
          collapsedIds.includes(section.id)
            ? collapsedIds.filter((id) => id !== section.id)
            : [...collapsedIds, section.id],
        )
      }
    >
      {renderSectionFields(section, isAfter)}
    </PreviewFormSection>
  );
  const arrow = compact ? <p className={styles.down}>↓ 修改后</p> : <ChevronsRight size={20} aria-hidden />;
  const renderName = (value: string, onChange?: (text: string) => void) => (
    <NameBlock name={value} avatarUrl={model.avatarUrl} onChange={onChange} />
  );

  return (
    <div className={styles.compare} data-compact={compact || undefined}>
      <div className={styles.side}>
        <ColumnHeader side="before" />
        {renderName(model.agentName)}
      </div>
      {arrow}
      <div className={styles.side}>
        <ColumnHeader side="after" />
        {renderName(edits.afterAgentName, (afterAgentName) => onEditsChange({ ...edits, afterAgentName }))}
      </div>
      {model.sections.map((section) => (
        <Fragment key={section.id}>
          {renderCard(section, false)}
          {arrow}
          {renderCard(section, true)}
        </Fragment>
      ))}
    </div>
  );
}

const ColumnHeader = ({ side }: { side: 'before' | 'after' }) => (
  <p className={styles.column} data-side={side}>
    <b>{side === 'before' ? '修改前' : '修改后'}</b>
    {side === 'after' ? '不满意的部分可以直接在下方表单修改哦' : null}
  </p>
);

interface PreviewFormSectionProps {
  title: string;
  description: string;
  isOpen: boolean;
  onToggle: () => void;
  children: ReactNode;
}
const PreviewFormSection = ({ title, description, isOpen, onToggle, children }: PreviewFormSectionProps) => {
  const Chevron = isOpen ? ChevronDown : ChevronUp;
  return (
    <section className={styles.card} aria-label={title}>
      <button type="button" aria-expanded={isOpen} onClick={onToggle}>
        <span>
          <strong>{title}</strong>
          {description}
        </span>
        <Chevron size={16} aria-hidden />
      </button>
      {isOpen ? <div>{children}</div> : null}
    </section>
  );
};

interface NameBlockProps {
  name: string;
  avatarUrl: string;
  onChange?: ((name: string) => void) | undefined;
}
const NameBlock = ({ name, avatarUrl, onChange }: NameBlockProps) => (
  <div className={styles.name}>
    <AgentAvatar avatarUrl={avatarUrl} name={name} size={64} borderRadius={12} />
    <GeneralFormField label="助手名称" required={!!onChange} readOnly={!onChange}>
      <GeneralTextInput
        value={name}
        placeholder="助手名称"
        minHeight={40}
        readOnly={!onChange}
        onChangeText={(text) => onChange?.(text)}
      />
    </GeneralFormField>
  </div>
);
