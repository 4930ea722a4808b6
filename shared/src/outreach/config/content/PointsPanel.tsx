import { RotateCcw } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { GeneralFormField } from '@/design/controls/field';
import { SignatureEditor, type PickImage, type WriteStored } from '@/design/mail-html';
import { showGlobalToast } from '@/design/theme';
import { SignatureHint } from '../parts/SignatureHint';
import { StepPointsFields } from '../parts/StepPointsFields';
import type { StepList, TypedText } from '../parts/use-typed-texts';
import styles from './content.module.css';
import { StepPreviewPanel } from './preview/StepPreviewPanel';
import { StepPreviewTrigger } from './preview/StepPreviewTrigger';
import type { StepPreview } from './preview/use-step-preview';
import type { MailFieldsProps } from './TemplatePanel';

interface PointsPanelProps extends MailFieldsProps {
  preview: StepPreview;
  getTypedText: (list: StepList) => TypedText;
  onRestoreDefaults: () => void;
  /** The common signature of all mails; null if it is edited elsewhere. */
  signature: {
    value: string;
    hasError: boolean;
    onChange: WriteStored;
    onPickImage: PickImage;
  } | null;
}

/** Edits the instructions by which the assistant writes one mail, with a preview. */
export function PointsPanel(props: PointsPanelProps) {
  const { step, readOnly, onChange, preview, signature } = props;
  return (
    <>
      {readOnly ? null : (
        <div className={styles.tools}>
          <Button size="small" Icon={RotateCcw} onClick={props.onRestoreDefaults}>
            恢复默认配置
          </Button>
          <StepPreviewTrigger preview={preview} />
        </div>
      )}
      <div className={styles.columns}>
        <div className={styles.fields}>
          <StepPointsFields
            step={step}
            readOnly={readOnly}
            getTypedText={props.getTypedText}
            attachments={step.attachments}
            onChange={onChange}
            onRemoveAttachment={(id) =>
              onChange({ attachments: step.attachments.filter((attachment) => attachment.id !== id) })
            }
          />
          {signature ? (
            <GeneralFormField
              label="签名"
              hasError={signature.hasError}
              readOnly={readOnly}
              helperText={<SignatureHint />}
            >
              <SignatureEditor
                value={signature.value}
                hasError={signature.hasError}
                readOnly={readOnly}
                onChange={signature.onChange}
                onPickImage={signature.onPickImage}
                onWarning={(warning) => showGlobalToast(warning, 'warning')}
              />
            </GeneralFormField>
          ) : null}
        </div>
        {preview.isOpen && !readOnly ? <StepPreviewPanel step={step} preview={preview} /> : null}
      </div>
    </>
  );
}
