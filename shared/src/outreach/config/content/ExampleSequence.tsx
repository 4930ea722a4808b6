import { AuthProvider } from '@/core/auth';
import { buildOutreachEmailDesignerPatch } from '../../model/authoring-mode';
import { buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import { Drawer, useExampleSlots } from '../example-form';
import { OutreachContentTemplateSection } from './OutreachContentTemplateSection';
import type { OutreachContentTemplateSectionProps } from './props';

interface ExampleSequenceProps extends Partial<Omit<OutreachContentTemplateSectionProps, 'steps'>> {
  width?: number;
  mode?: OutreachAuthoringMode;
  initialSteps?: OutreachEmailStep[];
}

/** The section with its own form state, for the gallery and tests. */
export function ExampleSequence({
  width = 860,
  mode = 'points',
  initialSteps,
  ...more
}: ExampleSequenceProps) {
  const [{ email, ...slots }, update] = useExampleSlots({
    email: {
      email_designer: { authoring_mode: mode, steps: initialSteps ?? buildDefaultOutreachEmailSteps() },
    },
  });
  const { authoring_mode, steps } = email.email_designer;
  return (
    <AuthProvider>
      <Drawer width={width}>
        <OutreachContentTemplateSection
          authoringMode={authoring_mode}
          steps={steps}
          signature={email.signature}
          company={slots.company}
          sender={slots.sender}
          onChangeSteps={(next, nextMode = authoring_mode) =>
            update({ email: { email_designer: buildOutreachEmailDesignerPatch(next, nextMode) } })
          }
          onChangeSignature={(signature) => update({ email: { signature } })}
          onPickSignatureImage={() => Promise.resolve(null)}
          quotePrevious={email.quote_previous}
          onToggleQuotePrevious={() => update({ email: { quote_previous: !email.quote_previous } })}
          allowImages={email.allow_images ?? false}
          onToggleAllowImages={() => update({ email: { allow_images: !email.allow_images } })}
          {...more}
        />
      </Drawer>
    </AuthProvider>
  );
}
