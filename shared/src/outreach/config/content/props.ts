import type { PickImage, WriteStored } from '@/design/mail-html';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import type { OutreachPromptSlots, OutreachTargeting } from '../../model/form';
import type { OutreachSectionProps } from '../sections/props';

/** Settings that a mail's preview needs besides the mail itself. */
export interface SequenceContext {
  /** HTML. */
  signature: string;
  company: OutreachPromptSlots['company'];
  sender: OutreachPromptSlots['sender'];
  copyPolicy?: OutreachPromptSlots['copy_policy'];
  targetingMode?: OutreachTargeting['mode'];
  targetProducts?: readonly string[];
  targetProfileDescription?: string;
}

export interface OutreachContentTemplateSectionProps extends OutreachSectionProps, SequenceContext {
  authoringMode: OutreachAuthoringMode;
  steps: readonly OutreachEmailStep[];
  /**
   * The saved sequence, or the default for a new assistant. Shown when the user changes to its mode, unless the device has his own
   * mails for that mode.
   */
  savedMails?: { authoring_mode: OutreachAuthoringMode; steps: readonly OutreachEmailStep[] };
  /** With `mode`, also switches the authoring mode. */
  onChangeSteps: (steps: OutreachEmailStep[], mode?: OutreachAuthoringMode) => void;
  onChangeSignature: WriteStored;
  onPickSignatureImage: PickImage;
  signatureError?: boolean;
  quotePrevious?: boolean;
  onToggleQuotePrevious?: () => void;
  allowImages?: boolean;
  onToggleAllowImages?: () => void;
  hideRecommendedFlow?: boolean;
  hideSignatureEditor?: boolean;
}
