import { ChevronDown, ChevronsRight, ChevronUp } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { AgentAvatar } from '@/design/icons-product/AgentAvatar';
import { TARGETING_MODES } from '../parts/TargetingModeSwitch';
import type { DraftSettings, KbPreviewCompareModel, KbPreviewEditState } from './draft-settings';
import styles from './kb-draft.module.css';
import { StepsPanel } from './StepsPanel';
import { TargetingFields } from './TargetingFields';

const modeLabel = (mode: DraftSettings['mode']) => TARGETING_MODES.find(({ value }) => value === mode)?.label;

interface OutreachKbPreviewCompareProps {
  model: KbPreviewCompareModel;
  edits: KbPreviewEditState;
  onEditsChange: (edits: KbPreviewEditState) => void;
  /** Stacks both sides. */
  compact: boolean;
}

/** Compares the current settings with the draft, side by side. The draft's side is editable. */
export function OutreachKbPreviewCompare(props: OutreachKbPreviewCompareProps) {
  const { model, edits, onEditsChange, compact } = props;
  const { agentName, avatarUrl, before, changed } = model;
  const { afterAgentName, settings: after } = edits;
  const [activeStep, setActiveStep] = useState(0);
  const arrow = compact ? <p className={styles.down}>↓ 修改后</p> : <ChevronsRight size={20} aria-hidden />;
  const changeSettings = (change: Partial<DraftSettings>) =>
    onEditsChange({ ...edits, settings: { ...after, ...change } });
  const changedTargeting = changed.filter((name) => name !== 'steps' && name !== 'signature');
  const hasMailChanges = changed.some((name) => name === 'steps' || name === 'signature');
  const tabs = { active: activeStep, onSelect: setActiveStep };
  return (
    <div className={styles.compare} data-compact={compact || undefined}>
      <div className={styles.side}>
        <p className={styles.column} data-side="before">
          <b>修改前</b>
        </p>
        <NameBlock name={agentName} avatarUrl={avatarUrl} />
      </div>
      {arrow}
      <div className={styles.side}>
        <p className={styles.column} data-side="after">
          <b>修改后</b>
          不满意的部分可以直接在下方表单修改哦
        </p>
        <NameBlock
          name={afterAgentName}
          avatarUrl={avatarUrl}
          onChange={(name) => onEditsChange({ ...edits, afterAgentName: name })}
        />
      </div>
      {changedTargeting.length ? (
        <PreviewFormSection
          title="触达对象"
          description="选择作为待触达客户公海池的范围，配置小助手转移到触达池的条件。"
          arrow={arrow}
          before={<TargetingFields settings={before} names={changedTargeting} />}
          after={
            <>
              {after.mode && after.mode !== before.mode ? (
                <p className={styles.note}>筛选方式将改为「{modeLabel(after.mode)}」</p>
              ) : null}
              <TargetingFields settings={after} names={changedTargeting} onChange={changeSettings} />
            </>
          }
        />
      ) : null}
      {hasMailChanges ? (
        <PreviewFormSection
          title="内容模板"
          description="配置给客户的邮件内容。把每封信的语气和要点定好，小助手会根据沟通进展、客户情况生成邮件内容。"
          arrow={arrow}
          before={<StepsPanel {...tabs} steps={before.steps} signature={before.signature} />}
          after={
            <StepsPanel
              {...tabs}
              steps={after.steps}
              signature={after.signature}
              signatureRequired
              onChange={changed.includes('steps') ? (mails) => changeSettings({ steps: mails }) : undefined}
            />
          }
        />
      ) : null}
    </div>
  );
}

interface PreviewFormSectionProps {
  title: string;
  description: string;
  arrow: ReactNode;
  before: ReactNode;
  after: ReactNode;
}
/** Two cards, which collapse together. */
function PreviewFormSection({ title, description, arrow, before, after }: PreviewFormSectionProps) {
  const [isOpen, setOpen] = useState(true);
  const Chevron = isOpen ? ChevronDown : ChevronUp;
  const renderCard = (content: ReactNode) => (
    <section className={styles.card} aria-label={title}>
      <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        <span>
          <strong>{title}</strong>
          {description}
        </span>
        <Chevron size={16} aria-hidden />
      </button>
      {isOpen ? <div>{content}</div> : null}
    </section>
  );
  return (
    <>
      {renderCard(before)}
      {arrow}
      {renderCard(after)}
    </>
  );
}

interface NameBlockProps {
  name: string;
  avatarUrl: string;
  /** Without it the name is read-only. */
  onChange?: (name: string) => void;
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
