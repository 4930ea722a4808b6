import { FileText, Image, Orbit, Reply } from 'lucide-react';
import { GeneralFormField } from '@/design/controls/field';
import { ChoiceCard, ChoiceCards } from '../parts/ChoiceCard';
import { StepPanel } from '../parts/StepPanel';
import { OutreachFormSection } from '../sections/OutreachFormSection';
import styles from './content.module.css';
import { EmailOptionToggle } from './EmailOptionToggle';
import { PointsPanel } from './PointsPanel';
import { useStepPreview } from './preview/use-step-preview';
import type { OutreachContentTemplateSectionProps } from './props';
import { RecommendedFlow } from './RecommendedFlow';
import { SequenceTabs } from './SequenceTabs';
import { TemplatePanel } from './TemplatePanel';
import { useSequence } from './use-sequence';

/** Edits an assistant's mail sequence and its authoring mode. */
export function OutreachContentTemplateSection(props: OutreachContentTemplateSectionProps) {
  const { authoringMode, steps, readOnly = false, hasError = false } = props;
  const sequence = useSequence(props);
  const { selectedIndex, step, changeMode } = sequence;
  const preview = useStepPreview(step, selectedIndex, props, sequence.withTypedTexts);

  const panel = { readOnly, onChange: sequence.patchStep };
  return (
    <OutreachFormSection
      step={props.stepNumber ?? 4}
      title="内容模板"
      description="配置给客户的邮件内容。把每封信的语气和要点定好，小助手会根据沟通进展、客户情况生成邮件内容。"
      hasError={hasError}
    >
      {props.hideRecommendedFlow ? null : <RecommendedFlow steps={steps} />}
      {props.onToggleQuotePrevious ? (
        <div className={styles.options}>
          <EmailOptionToggle
            label="跟进信引用上一封"
            description="第二封起接上之前的对话，客户不用回翻旧邮件"
            tooltip="客户没回，常常只是还没顾上。第二封带上上一封的来龙去脉，客户一眼就知道你是谁、聊到哪一步，更容易接着往下谈。"
            Icon={Reply}
            value={props.quotePrevious ?? false}
            readOnly={readOnly}
            onToggle={props.onToggleQuotePrevious}
          />
          {authoringMode === 'points' && props.onToggleAllowImages ? (
            <EmailOptionToggle
              label="开发信带图"
              description="让客户直接看到产品，比纯文字更有印象"
              Icon={Image}
              value={props.allowImages ?? false}
              readOnly={readOnly}
              onToggle={props.onToggleAllowImages}
            />
          ) : null}
        </div>
      ) : null}
      <GeneralFormField label="你希望如何生成这封邮件">
        <div className={styles.modes}>
          <ChoiceCards>
            <ChoiceCard
              active={authoringMode === 'points'}
              title="AI 生成"
              description="提供内容要点、语气风格让 AI 根据与客户的沟通进展自己撰写邮件灵活程度更高。"
              Icon={Orbit}
              disabled={readOnly}
              onPress={() => changeMode('points')}
            />
            <ChoiceCard
              active={authoringMode === 'template'}
              title="固定邮件模板"
              description="AI 会在你提供的模板基础上微调内容，AI 更偏向于遵守模板内容结构。"
              Icon={FileText}
              tone="yellow"
              chosenTone="yellow"
              disabled={readOnly}
              onPress={() => changeMode('template')}
            />
          </ChoiceCards>
        </div>
      </GeneralFormField>
      <StepPanel
        onLeave={sequence.addTypedTexts}
        tabs={
          <SequenceTabs
            count={steps.length}
            active={selectedIndex}
            onSelect={sequence.select}
            onRemove={readOnly ? undefined : sequence.removeStep}
            onAdd={readOnly ? undefined : sequence.addStep}
          />
        }
      >
        {!step ? null : authoringMode === 'template' ? (
          <TemplatePanel key={step.id} {...panel} step={step} hasError={hasError} />
        ) : (
          <PointsPanel
            {...panel}
            step={step}
            preview={preview}
            getTypedText={sequence.getTypedText}
            onRestoreDefaults={sequence.restoreDefaults}
            signature={
              props.hideSignatureEditor
                ? null
                : {
                    value: props.signature,
                    hasError: props.signatureError ?? false,
                    onChange: props.onChangeSignature,
                    onPickImage: props.onPickSignatureImage,
                  }
            }
          />
        )}
      </StepPanel>
    </OutreachFormSection>
  );
}
