import { GeneralFormField } from '@/design/controls/field';
import { SignatureEditor } from '@/design/mail-html';
import { SignatureHint } from '../parts/SignatureHint';
import { StepPanel } from '../parts/StepPanel';
import { StepPointsFields } from '../parts/StepPointsFields';
import { StepTabs } from '../parts/StepTabs';
import { useTypedTexts } from '../parts/use-typed-texts';
import type { DraftStep } from './draft-settings';

interface StepsPanelProps {
  steps: readonly DraftStep[];
  /** Shared by both columns; a column with fewer mails shows its last one. */
  active: number;
  onSelect: (index: number) => void;
  signature: string;
  /** Marks the signature as required. */
  signatureRequired?: boolean;
  /** Without it the mails are read-only. */
  onChange?: ((steps: DraftStep[]) => void) | undefined;
}

/** The mails of one column as tabs, and their signature. */
export function StepsPanel(props: StepsPanelProps) {
  const { steps, active, onSelect, signature, signatureRequired = false, onChange } = props;
  const typedTexts = useTypedTexts();
  const activeIndex = Math.max(0, Math.min(active, steps.length - 1));
  const step = steps[activeIndex];
  /** Adds texts that were typed into the mails' lists without pressing "添加". */
  const addTypedTexts = () => {
    if (!onChange || !typedTexts.hasAny()) return;
    onChange(steps.map((other, index) => typedTexts.addTo(index, other)));
    typedTexts.clear();
  };
  return (
    <>
      {step ? (
        <StepPanel
          onLeave={addTypedTexts}
          tabs={<StepTabs count={steps.length} active={activeIndex} onSelect={onSelect} />}
        >
          <StepPointsFields
            step={step}
            emptyText="—"
            readOnly={!onChange}
            getTypedText={(list) => typedTexts.get(activeIndex, list)}
            onChange={(change) => onChange?.(steps.with(activeIndex, { ...step, ...change }))}
          />
        </StepPanel>
      ) : null}
      <GeneralFormField
        label="签名"
        forceRequiredMark={signatureRequired}
        readOnly
        helperText={<SignatureHint />}
      >
        <SignatureEditor readOnly value={signature} />
      </GeneralFormField>
    </>
  );
}
