import type { PickImage, WriteStored } from '@/design/mail-html';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import type { OutreachPromptSlots, OutreachTargeting } from '../../model/form';
import type { OutreachSectionProps } from '../sections/props';

/** What the preview of a mail is written from, beside the mail itself. */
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
  /** As they are saved, or usual for a new assistant: after a restart nothing else remembers the mails of the other way of writing. */
  savedMails?: { authoring_mode: OutreachAuthoringMode; steps: readonly OutreachEmailStep[] };
  /** The mode comes along when these mails belong to the other one: they are taken as they are then, not converted. */
  onChangeSteps: (steps: OutreachEmailStep[], mode?: OutreachAuthoringMode) => void;
  /** The mails that are there are converted to it. */
  onChangeAuthoringMode: (mode: OutreachAuthoringMode) => void;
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
