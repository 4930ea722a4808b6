import { GeneralFormField } from '@/design/controls/field';
import { OUTREACH_EMAIL_TONE_OPTIONS } from '../../model/email-sequence';
import type { OutreachEmailAttachment, OutreachEmailStep } from '../../model/email-step';
import { ChoiceChips } from './ChoiceChips';
import { Hint } from './Hint';
import { StringListEditor } from './StringListEditor';
import type { StepList, TypedText } from './use-typed-texts';

type StepPoints = Pick<OutreachEmailStep, 'tone' | StepList>;

const LISTS = {
  content_points: { noun: '要点', attachmentKind: 'content' },
  constraints: { noun: '约束规则', attachmentKind: 'constraint' },
} as const;

interface StepPointsFieldsProps {
  /** The tone is undefined if none is selected. */
  step: Omit<StepPoints, 'tone'> & { tone: StepPoints['tone'] | undefined };
  onChange: (change: Partial<StepPoints>) => void;
  getTypedText: (list: StepList) => TypedText;
  readOnly?: boolean;
  emptyText?: string;
  attachments?: readonly OutreachEmailAttachment[];
  onRemoveAttachment?: (id: string) => void;
}

/** The instructions for one mail: tone, points and constraints. */
export function StepPointsFields(props: StepPointsFieldsProps) {
  const { step, onChange, getTypedText, readOnly = false, attachments = [] } = props;
  const renderList = (name: StepList) => (
    <StringListEditor
      values={step[name]}
      placeholder={`输入${LISTS[name].noun}的描述，点击「添加」按钮完成添加`}
      typed={getTypedText(name)}
      readOnly={readOnly}
      onChange={(texts) => onChange({ [name]: texts })}
      attachments={attachments.filter(({ kind }) => kind === LISTS[name].attachmentKind)}
      emptyText={props.emptyText}
      onRemoveAttachment={props.onRemoveAttachment}
    />
  );
  return (
    <>
      <GeneralFormField label="语气与风格" required readOnly={readOnly}>
        <ChoiceChips
          single
          choices={OUTREACH_EMAIL_TONE_OPTIONS}
          chosen={step.tone ? [step.tone] : []}
          disabled={readOnly}
          onPress={(tone) => onChange({ tone })}
        />
      </GeneralFormField>
      <GeneralFormField
        label="内容要点"
        required
        readOnly={readOnly}
        helperText={
          <Hint>
            告诉 AI 你希望邮件中包含的内容，可以添加<b>吸引客户回复的点、让利点</b>，AI
            将会结合客户情况生成邮件内容。
          </Hint>
        }
      >
        {renderList('content_points')}
      </GeneralFormField>
      <GeneralFormField
        label="约束与规则"
        readOnly={readOnly}
        helperText={
          <Hint>
            <b>字数限制</b>、<b>内容限制</b>，以及<b>避免在沟通中承诺的内容</b>。
          </Hint>
        }
      >
        {renderList('constraints')}
      </GeneralFormField>
    </>
  );
}
