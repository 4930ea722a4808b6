import type { ReactNode } from 'react';
import { GeneralFormField } from '@/design/controls/field';
import { OUTREACH_EMAIL_TONE_OPTIONS } from '../../model/email-sequence';
import type { OutreachEmailAttachment, OutreachEmailStep } from '../../model/email-step';
import { ChoiceChips } from './ChoiceChips';
import { Hint } from './Hint';
import { StringListEditor } from './StringListEditor';
import type { TypedText } from './use-typed-texts';

type StepPoints = Pick<OutreachEmailStep, 'tone' | 'content_points' | 'constraints'>;

interface StepPointsFieldsProps {
  /** The tone is undefined if none is selected. */
  step: Omit<StepPoints, 'tone'> & { tone: StepPoints['tone'] | undefined };
  onChange: (change: Partial<StepPoints>) => void;
  getTypedText: (list: 'content' | 'constraint') => TypedText;
  readOnly?: boolean;
  emptyText?: string;
  attachments?: readonly OutreachEmailAttachment[];
  onRemoveAttachment?: (id: string) => void;
}

/** The instructions for one mail: tone, points and constraints. */
export function StepPointsFields(props: StepPointsFieldsProps) {
  const { step, onChange, getTypedText, readOnly = false, attachments = [] } = props;
  const renderList = (
    kind: 'content' | 'constraint',
    name: 'content_points' | 'constraints',
    noun: string,
  ) => (
    <StringListEditor
      values={step[name]}
      placeholder={`输入${noun}的描述，点击「添加」按钮完成添加`}
      typed={getTypedText(kind)}
      readOnly={readOnly}
      onChange={(texts) => onChange({ [name]: texts })}
      attachments={attachments.filter((attachment) => attachment.kind === kind)}
      emptyText={props.emptyText}
      onRemoveAttachment={props.onRemoveAttachment}
    />
  );
  const renderField = (label: string, hint: ReactNode, content: ReactNode, required = true) => (
    <GeneralFormField label={label} required={required} readOnly={readOnly} helperText={hint}>
      {content}
    </GeneralFormField>
  );
  return (
    <>
      {renderField(
        '语气与风格',
        null,
        <ChoiceChips
          single
          choices={OUTREACH_EMAIL_TONE_OPTIONS}
          chosen={step.tone ? [step.tone] : []}
          disabled={readOnly}
          onPress={(tone) => onChange({ tone })}
        />,
      )}
      {renderField(
        '内容要点',
        <Hint>
          告诉 AI 你希望邮件中包含的内容，可以添加<b>吸引客户回复的点、让利点</b>，AI
          将会结合客户情况生成邮件内容。
        </Hint>,
        renderList('content', 'content_points', '要点'),
      )}
      {renderField(
        '约束与规则',
        <Hint>
          <b>字数限制</b>、<b>内容限制</b>，以及<b>避免在沟通中承诺的内容</b>。
        </Hint>,
        renderList('constraint', 'constraints', '约束规则'),
        false,
      )}
    </>
  );
}
