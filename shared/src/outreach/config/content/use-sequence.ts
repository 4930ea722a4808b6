import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useLatest } from '@/platform/use-latest';
import { buildBlankEmailDesignerStep, buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import { emailStepTabLabel } from '../parts/step-labels';
import { useTypedTexts, type StepList } from '../parts/use-typed-texts';
import type { OutreachContentTemplateSectionProps } from './props';
import { useReplacedSteps } from './replaced-steps';

/** Edits the form's mail sequence and tracks the selected mail. */
export function useSequence(props: OutreachContentTemplateSectionProps) {
  const { authoringMode, steps, onChangeSteps } = props;
  const [selectedId, setSelectedId] = useState('');
  const foundIndex = steps.findIndex(({ id }) => id === selectedId);
  const selectedIndex = Math.max(foundIndex, 0);
  const step = steps[selectedIndex];
  const typedTexts = useTypedTexts();
  const replacedSteps = useReplacedSteps(props.savedMails);

  const patchStep = (change: Partial<OutreachEmailStep>) =>
    onChangeSteps(steps.map((other, index) => (index === selectedIndex ? { ...other, ...change } : other)));

  const withTypedTexts = (mail: OutreachEmailStep) => typedTexts.addTo(mail.id, mail);
  /** Adds what the user has typed into the inputs of the lists but not added himself. */
  const addTypedTexts = () => {
    if (!typedTexts.hasAny()) return;
    onChangeSteps(steps.map(withTypedTexts));
    typedTexts.clear();
  };

  const addStep = () => {
    const added = buildBlankEmailDesignerStep(steps.length + 1);
    onChangeSteps([...steps, added]);
    setSelectedId(added.id);
  };
  const latest = useLatest(props);
  const isMounted = useIsMounted();
  /** Changes the mails and offers to undo it. `undo` gets the current mails, which may have been edited since. */
  const changeWithUndo = (
    changed: OutreachEmailStep[],
    text: string,
    undo: (current: readonly OutreachEmailStep[]) => OutreachEmailStep[],
  ) => {
    onChangeSteps(changed);
    showGlobalToast(text, 'success', undefined, {
      label: '撤销',
      onPress: () => {
        const { steps: current, onChangeSteps: changeCurrent } = latest.current;
        // Another form, or a sequence that has replaced this one, begins with another mail.
        const isSameSequence = current[0]?.id === changed[0]?.id;
        if (isMounted() && isSameSequence) changeCurrent(undo(current));
      },
    });
  };
  const restoreDefaults = () =>
    changeWithUndo(
      replacedSteps.replacePoints(steps, buildDefaultOutreachEmailSteps()),
      '已恢复默认配置',
      () => [...steps],
    );
  const removeStep = (index: number) => {
    const removed = steps[index];
    if (!removed) return;
    changeWithUndo(steps.toSpliced(index, 1), `已删除${emailStepTabLabel(index)}`, (current) =>
      current.toSpliced(index, 0, removed),
    );
  };

  const changeMode = (mode: OutreachAuthoringMode) => {
    if (mode !== authoringMode) onChangeSteps(replacedSteps.changeMode(steps, mode), mode);
  };

  return {
    /** Index of the selected mail. */
    selectedIndex,
    step,
    select: (index: number) => setSelectedId(steps[index]?.id ?? ''),
    getTypedText: (list: StepList) => typedTexts.get(step?.id ?? '', list),
    withTypedTexts,
    addTypedTexts,
    patchStep,
    addStep,
    removeStep,
    restoreDefaults,
    changeMode,
  };
}
