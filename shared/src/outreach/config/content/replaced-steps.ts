import { defineDrafts } from '@/core/auth/define-draft';
import { isSame } from '@/platform/rebase';
import {
  convertOutreachEmailStepsToAuthoringMode,
  hasTemplate,
  resolveTemplateModeEntrySteps,
} from '../../model/authoring-mode';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import type { OutreachContentTemplateSectionProps } from './props';

type Steps = readonly OutreachEmailStep[];

let copyCount = 0;
/**
 * Copies mails with new ids. A sequence is recognized by its first id, for example when "撤销" in a notice is pressed, but the
 * default mails have the same ids in every form.
 */
export function withNewIds(steps: Steps): OutreachEmailStep[] {
  copyCount += 1;
  return steps.map((step, index) => ({
    ...step,
    id: `email-step-${Date.now()}-${copyCount}-${index + 1}`,
  }));
}
const hasSameContent = (one: Steps, other: Steps): boolean => isSame(withoutIds(one), withoutIds(other));
const withoutIds = (steps: Steps) => steps.map(({ id: _, ...content }) => content);

/**
 * A change of the authoring mode replaces all mails; these are the replaced ones, for changing back. They are stored on the device,
 * because the service stores only the mails of the current mode. Their name is the id of the first mail that replaced them: it is
 * saved with the form, so they are found again after a restart.
 */
const useReplacedMails = defineDrafts<Steps>('replaced_mails', (steps) => steps);

/** Returns functions for replacing the mails of a form, so that those of the other authoring mode are not lost. */
export function useReplacedSteps(savedMails?: OutreachContentTemplateSectionProps['savedMails']) {
  const { store, change } = useReplacedMails();
  const findReplaced = ([first]: Steps) => store.getState().drafts[first?.id ?? ''];

  /** Returns `next` with new ids and remembers `steps` as the mails it replaces. */
  function replaceAndRemember(steps: Steps, next: Steps): OutreachEmailStep[] {
    const copies = withNewIds(next);
    if (copies[0]) change(copies[0].id, steps);
    return copies;
  }

  /** Changes back to the mails that `steps` replaced, if any; `mode` is theirs. Now these replace `steps`. */
  function restoreReplaced(steps: Steps, mode: OutreachAuthoringMode): Steps | undefined {
    const replaced = findReplaced(steps);
    if (!replaced) return undefined;
    const id = steps[0]?.id ?? '';
    // The form shows the saved mails again if the user discards his changes.
    if (id !== savedMails?.steps[0]?.id) change(id, undefined);
    const before = findReplaced(replaced);
    const hasOnlyLooked = before
      ? hasSameContent(before, steps)
      : mode === 'points' && ![...steps, ...replaced].some(hasTemplate);
    // With their former ids, the mails do not count as edited.
    return hasOnlyLooked ? replaced : replaceAndRemember(steps, replaced);
  }

  /** Creates the mails for an authoring mode of which none are remembered. */
  function convertSteps(steps: Steps, mode: OutreachAuthoringMode): OutreachEmailStep[] {
    // If the form still contains the saved mails, they may have been edited: restoring them would discard the edits.
    const containsSavedMails = savedMails?.steps.some(({ id }) => steps.some((step) => step.id === id));
    if (savedMails?.authoring_mode === mode && !containsSavedMails)
      return replaceAndRemember(steps, savedMails.steps);
    const lacksTemplates = mode === 'template' && !steps.some(hasTemplate);
    return lacksTemplates
      ? replaceAndRemember(steps, resolveTemplateModeEntrySteps(steps))
      : convertOutreachEmailStepsToAuthoringMode(steps, mode);
  }

  return {
    replaceAndRemember,
    /** The mails to show in place of `steps` after a change to the other authoring mode. */
    changeMode: (steps: Steps, mode: OutreachAuthoringMode): OutreachEmailStep[] => [
      ...(restoreReplaced(steps, mode) ?? convertSteps(steps, mode)),
    ],
    /** Copies `next`, which replaces `steps` in points mode. The templates stay. */
    replacePoints(steps: Steps, next: Steps): OutreachEmailStep[] {
      // Mails converted from templates still contain these.
      const ofOtherMode = findReplaced(steps) ?? (steps.some(hasTemplate) ? steps : undefined);
      return ofOtherMode ? replaceAndRemember(ofOtherMode, next) : withNewIds(next);
    },
  };
}
