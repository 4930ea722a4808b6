import { GeneralFormField } from '@/design/controls/field';
import { SignatureEditor } from '@/design/mail-html';
import { SignatureHint } from '../parts/SignatureHint';
import { StepPanel } from '../parts/StepPanel';
import { StepPointsFields } from '../parts/StepPointsFields';
import { StepTabs } from '../parts/StepTabs';
import type { Drafts } from '../parts/use-drafts';
import type { KbPreviewStep } from './compare';
import { NO_VALUE, tones } from './labels';

interface StepsPanelProps {
  steps: readonly KbPreviewStep[];
  /** Shared by both columns; a column with fewer mails shows its last one. */
  active: number;
  onSelect: (index: number) => void;
  signature: string;
  /** True for the draft's column. */
  isAfter: boolean;
  drafts: Drafts;
  /** Omit for read-only mails. */
  onChange?: ((steps: KbPreviewStep[]) => void) | undefined;
}

/** The mails of one column as tabs, and their signature. */
export function StepsPanel(props: StepsPanelProps) {
  const { steps, active, onSelect, signature, isAfter, drafts, onChange } = props;
  const activeIndex = Math.max(0, Math.min(active, steps.length - 1));
  const step = steps[activeIndex];
  const addDrafts = () => {
    if (!onChange || !drafts.hasText()) return;
    onChange(
      steps.map((other, index) => ({
        ...other,
        contentPoints: drafts.addTo(`${index} content`, other.contentPoints),
        constraints: drafts.addTo(`${index} constraint`, other.constraints),
      })),
    );
    drafts.clear();
  };
  return (
    <>
      {step ? (
        <StepPanel
          onLeave={addDrafts}
          tabs={<StepTabs count={steps.length} active={activeIndex} onSelect={onSelect} />}
        >
          <StepPointsFields
            step={{
              tone: tones.toValue(step.tone),
              content_points: step.contentPoints,
              constraints: step.constraints,
            }}
            emptyText={NO_VALUE}
            readOnly={!onChange}
            draftOf={(list) => drafts.draftOf(`${activeIndex} ${list}`)}
            onChange={({ tone, content_points, constraints }) => {
              const next = {
                ...step,
                ...(tone && { tone: tones.toLabel(tone) }),
                ...(content_points && { contentPoints: content_points }),
                ...(constraints && { constraints }),
              };
              onChange?.(steps.map((other, index) => (index === activeIndex ? next : other)));
            }}
          />
        </StepPanel>
      ) : null}
      <GeneralFormField label="签名" forceRequiredMark={isAfter} readOnly helperText={<SignatureHint />}>
        <SignatureEditor readOnly value={signature === NO_VALUE ? '' : signature} />
      </GeneralFormField>
    </>
  );
}
