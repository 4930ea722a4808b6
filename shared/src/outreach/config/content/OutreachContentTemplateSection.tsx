import { FileText, Image, Orbit, Reply } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { GeneralFormField } from '@/design/controls/field';
import { showGlobalToast } from '@/design/theme';
import { resolveTemplateModeEntrySteps } from '../../model/authoring-mode';
import { buildBlankEmailDesignerStep, buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import { ChoiceCard, ChoiceCards } from '../parts/ChoiceCard';
import { emailStepTabLabel } from '../parts/step-labels';
import { StepPanel } from '../parts/StepPanel';
import { useDrafts } from '../parts/use-drafts';
import { OutreachFormSection } from '../sections/OutreachFormSection';
import styles from './content.module.css';
import { EmailOptionToggle } from './EmailOptionToggle';
import { PointsPanel } from './PointsPanel';
import { useStepPreview } from './preview/use-step-preview';
import type { OutreachContentTemplateSectionProps } from './props';
import { RecommendedFlow } from './RecommendedFlow';
import { takePlaceOf, stepsOfOtherWay, withOwnIds } from './replaced-steps';
import { SequenceTabs } from './SequenceTabs';
import { TemplatePanel } from './TemplatePanel';

const hasTemplate = ({ source_template }: OutreachEmailStep) => !!source_template?.trim();

/** The mails that an assistant sends one after the other, and how they are written. */
export function OutreachContentTemplateSection(props: OutreachContentTemplateSectionProps) {
  const { authoringMode, steps, onChangeSteps, readOnly = false, hasError = false, stepNumber = 4 } = props;
  const [selectedId, select] = useState('');
  const found = steps.findIndex(({ id }) => id === selectedId);
  const at = Math.max(found, 0);
  const step = steps[at];
  const drafts = useDrafts();
  const preview = useStepPreview(step, at, props);

  const patchStep = (change: Partial<OutreachEmailStep>) =>
    onChangeSteps(steps.map((other, place) => (place === at ? { ...other, ...change } : other)));

  const addTyped = () => {
    if (authoringMode !== 'points' || !drafts.hasText()) return;
    onChangeSteps(
      steps.map((other) => ({
        ...other,
        content_points: drafts.addTo(`${other.id} content`, other.content_points),
        constraints: drafts.addTo(`${other.id} constraint`, other.constraints),
      })),
    );
    drafts.clear();
  };

  const addStep = () => {
    const added = buildBlankEmailDesignerStep(steps.length + 1);
    onChangeSteps([...steps, added]);
    select(added.id);
  };
  const latest = useRef<typeof props | null>(props);
  useEffect(() => {
    latest.current = props;
    return () => {
      latest.current = null;
    };
  });
  /** The mails as they are by then; none when another assistant is open, whose mails are its own. */
  const sayUndoable = (
    text: string,
    undo: (now: readonly OutreachEmailStep[]) => OutreachEmailStep[] | null,
  ) =>
    showGlobalToast(text, 'success', undefined, {
      label: '撤销',
      onPress: () => {
        const before = latest.current && undo(latest.current.steps);
        if (before) latest.current?.onChangeSteps(before);
      },
    });
  const restoreDefaults = () => {
    const restored = withOwnIds(buildDefaultOutreachEmailSteps());
    onChangeSteps(restored);
    sayUndoable('已恢复默认配置', (now) => (now[0]?.id === restored[0]?.id ? [...steps] : null));
  };
  const removeStep = (place: number) => {
    const removed = steps[place];
    if (!removed || steps.length < 2) return;
    const others = steps.filter((other) => other !== removed);
    onChangeSteps(others);
    sayUndoable(`已删除${emailStepTabLabel(place)}`, (now) =>
      now[0]?.id === others[0]?.id ? now.toSpliced(place, 0, removed) : null,
    );
  };

  const changeMode = (mode: OutreachAuthoringMode) => {
    if (mode === authoringMode) return;
    const before = stepsOfOtherWay(steps);
    const { savedMails: saved } = props;
    // Mails that were converted are still the saved ones, with what was written since.
    const isReplaced = !saved?.steps.some(({ id }) => steps.some((other) => other.id === id));
    if (before) onChangeSteps([...before], mode);
    else if (saved?.authoring_mode === mode && isReplaced)
      onChangeSteps(takePlaceOf(steps, saved.steps), mode);
    else if (mode === 'template') {
      const entry = resolveTemplateModeEntrySteps(steps);
      onChangeSteps(steps.some(hasTemplate) ? entry : takePlaceOf(steps, entry), mode);
    } else props.onChangeAuthoringMode(mode);
  };

  const panel = { step, hasError, readOnly, onChange: patchStep };
  return (
    <OutreachFormSection
      step={stepNumber}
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
        onLeave={addTyped}
        tabs={
          <SequenceTabs
            count={steps.length}
            active={at}
            onSelect={(place) => select(steps[place]?.id ?? '')}
            onRemove={readOnly || steps.length < 2 ? undefined : removeStep}
            onAdd={readOnly ? undefined : addStep}
          />
        }
      >
        {!step ? null : authoringMode === 'template' ? (
          <TemplatePanel key={step.id} {...panel} step={step} />
        ) : (
          <PointsPanel
            {...panel}
            step={step}
            preview={preview}
            draftOf={(list) => drafts.draftOf(`${step.id} ${list}`)}
            onRestoreDefaults={restoreDefaults}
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
