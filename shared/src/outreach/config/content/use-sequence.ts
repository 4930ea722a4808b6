import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useLatest } from '@/platform/use-latest';
import {
  convertOutreachEmailStepsToAuthoringMode,
  hasTemplate,
  resolveTemplateModeEntrySteps,
} from '../../model/authoring-mode';
import { buildBlankEmailDesignerStep, buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import { emailStepTabLabel } from '../parts/step-labels';
import { useTypedTexts, type StepList } from '../parts/use-typed-texts';
import type { OutreachContentTemplateSectionProps } from './props';
import { restoreReplacedSteps, replaceAndRemember, withNewIds } from './replaced-steps';

/** The mails for an authoring mode that is selected for the first time. */
function convertSteps(
  steps: readonly OutreachEmailStep[],
  mode: OutreachAuthoringMode,
  saved: OutreachContentTemplateSectionProps['savedMails'],
): OutreachEmailStep[] {
  // If the form still contains the saved mails, they may have been edited: restoring them would discard the edits.
  const containsSavedMails = saved?.steps.some(({ id }) => steps.some((step) => step.id === id));
  if (saved?.authoring_mode === mode && !containsSavedMails) return replaceAndRemember(steps, saved.steps);
  if (mode === 'points' || steps.some(hasTemplate))
    return convertOutreachEmailStepsToAuthoringMode(steps, mode);
  return replaceAndRemember(steps, resolveTemplateModeEntrySteps(steps));
}

/** Edits the form's mail sequence and tracks the selected mail. */
export function useSequence(props: OutreachContentTemplateSectionProps) {
  const { authoringMode, steps, onChangeSteps } = props;
  const [selectedId, setSelectedId] = useState('');
  const foundIndex = steps.findIndex(({ id }) => id === selectedId);
  const selectedIndex = Math.max(foundIndex, 0);
  const step = steps[selectedIndex];
  const typedTexts = useTypedTexts();

  const patchStep = (change: Partial<OutreachEmailStep>) =>
    onChangeSteps(steps.map((other, index) => (index === selectedIndex ? { ...other, ...change } : other)));

  const addTypedTexts = () => {
    if (authoringMode !== 'points' || !typedTexts.hasAny()) return;
    onChangeSteps(steps.map((other) => typedTexts.addTo(other.id, other)));
    typedTexts.clear();
  };

  const addStep = () => {
    const added = buildBlankEmailDesignerStep(steps.length + 1);
    onChangeSteps([...steps, added]);
    setSelectedId(added.id);
  };
  const latest = useLatest(props);
  const isMounted = useIsMounted();
  /**
   * Shows a toast with an undo. `undo` gets the current mails and returns null if they no longer belong to this
   * change.
   */
  const showUndoToast = (
    text: string,
    undo: (current: readonly OutreachEmailStep[]) => OutreachEmailStep[] | null,
  ) =>
    showGlobalToast(text, 'success', undefined, {
      label: '撤销',
      onPress: () => {
        const restored = isMounted() ? undo(latest.current.steps) : null;
        if (restored) latest.current.onChangeSteps(restored);
      },
    });
  const restoreDefaults = () => {
    const restored = withNewIds(buildDefaultOutreachEmailSteps());
    onChangeSteps(restored);
    showUndoToast('已恢复默认配置', (current) => (current[0]?.id === restored[0]?.id ? [...steps] : null));
  };
  const removeStep = (index: number) => {
    const removed = steps[index];
    if (!removed || steps.length < 2) return;
    const others = steps.filter((other) => other !== removed);
    onChangeSteps(others);
    showUndoToast(`已删除${emailStepTabLabel(index)}`, (current) =>
      current[0]?.id === others[0]?.id ? current.toSpliced(index, 0, removed) : null,
    );
  };

  const changeMode = (mode: OutreachAuthoringMode) => {
    if (mode !== authoringMode)
      onChangeSteps([...(restoreReplacedSteps(steps) ?? convertSteps(steps, mode, props.savedMails))], mode);
  };

  return {
    /** Index of the selected mail. */
    selectedIndex,
    step,
    select: (index: number) => setSelectedId(steps[index]?.id ?? ''),
    getTypedText: (list: StepList) => typedTexts.get(step?.id ?? '', list),
    addTypedTexts,
    patchStep,
    addStep,
    removeStep,
    restoreDefaults,
    changeMode,
  };
}
