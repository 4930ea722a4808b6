import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import type { OutreachPromptSlots, OutreachTargeting } from '../../model/form';
import type { OutreachSectionProps } from '../sections/props';

export interface OutreachContentTemplateSectionProps extends OutreachSectionProps {
  authoringMode: OutreachAuthoringMode;
  steps: readonly OutreachEmailStep[];
  /** HTML. */
  signature: string;
  company: OutreachPromptSlots['company'];
  sender: OutreachPromptSlots['sender'];
  copyPolicy?: OutreachPromptSlots['copy_policy'];
  targetingMode?: OutreachTargeting['mode'];
  targetProducts?: readonly string[];
  targetProfileDescription?: string;
  /** The mode comes along when the change switches to it. */
  onChangeSteps: (steps: OutreachEmailStep[], mode?: 'template') => void;
  onChangeAuthoringMode: (mode: OutreachAuthoringMode) => void;
  onChangeSignature: (html: string) => void;
  onPickSignatureImage: () => Promise<string | null>;
  signatureError?: boolean;
  quotePrevious?: boolean;
  onToggleQuotePrevious?: () => void;
  allowImages?: boolean;
  onToggleAllowImages?: () => void;
  hideRecommendedFlow?: boolean;
  hideSignatureEditor?: boolean;
}
