import { X } from 'lucide-react';
import { useMemo, useRef, useState } from 'react';
import type { AcquisitionAgent, AgentPromptSlots } from '@/agents/model/record';
import { validateScheduleForm } from '@/agents/model/schedule-form';
import { validateAgentForm } from '@/agents/model/validation';
import { AGENT_COPY } from '@/agents/model/words';
import { Button, IconButton } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { scrollToFirstError } from '@/design/controls/scroll/scroll-to-error';
import { GeneralSideSheet } from '@/design/controls/sheet';
import { useLatest } from '@/platform/use-latest';
import { useIsMounted } from '@/platform/use-is-mounted';
import { splitValues } from '../rules/card';
import { ConditionFields } from './ConditionFields';
import styles from './conditions.module.css';
import { useConditions } from './use-conditions';

export interface ConditionSheetProps {
  visible: boolean;
  agent: AcquisitionAgent;
  /** The screen is storing the conditions. */
  saving?: boolean;
  onClose: () => void;
  /** Stores the conditions, and gives whether it did; a refusal is told by the screen. */
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>;
  /** Everything is stored: on to another run. */
  onSaveAndRun: (conditions: AgentPromptSlots) => void;
  /** On to a new audience that begins with these conditions. */
  onClone: () => void;
}

/** Whatever else the form misses, an audience is created without it too. */
const BLOCKING_FIELD_ERRORS = ['run.target_lead_count'] as const;

/** One opening of the drawer, once it is known what had been begun in it. */
export function ConditionSheet({
  agent,
  visible,
  saving = false,
  onClose,
  onSave,
  onSaveAndRun,
  onClone,
}: ConditionSheetProps) {
  const { form, change, schedule, isChanged, store, discard } = useConditions(agent, onSave, visible);
  const [showsErrors, setShowsErrors] = useState(false);
  const [isTimetableOpen, setTimetableOpen] = useState(true);
  const sheet = useRef<HTMLDivElement>(null);
  const [isSaving, setSaving] = useState(false);
  /** Where the user wanted to go while something was not saved. */
  const [leaving, setLeaving] = useState<{ go: () => void } | null>(null);
  const latestLeaving = useLatest(leaving);
  const isOpen = useIsMounted();

  const validation = useMemo(() => validateAgentForm(form), [form]);
  const isBusy = isSaving || saving || schedule.isLoading;
  const leave = (go: () => void) => (isChanged ? setLeaving({ go }) : go());

  async function save(thenRun: boolean): Promise<void> {
    if (isBusy) return;
    const isTimetableFine = !schedule.form || validateScheduleForm(schedule.form).isValid;
    const isBlocked = BLOCKING_FIELD_ERRORS.some((field) => validation.fieldErrors[field]);
    if (isBlocked || !isTimetableFine) {
      setShowsErrors(true);
      if (!isTimetableFine) setTimetableOpen(true);
      return void scrollToFirstError(sheet.current);
    }
    setSaving(true);
    const isDone = await store();
    setSaving(false);
    if (!isDone || !isOpen()) return;
    // Closed meanwhile: there is nothing left to discard, and no further question to ask.
    if (latestLeaving.current) {
      setLeaving(null);
      latestLeaving.current.go();
    } else if (thenRun) onSaveAndRun(form.prompt_slots);
    else onClose();
  }

  const { icp, seller } = agent.prompt_slots ?? {};
  const about = [
    icp?.countries?.trim(),
    seller?.main_products?.trim(),
    splitValues(icp?.company_types).join('、'),
  ];
  return (
    <GeneralSideSheet
      visible={visible}
      width={640}
      onClose={() => leave(onClose)}
      accessibilityLabel="客群配置"
    >
      <div ref={sheet} className={styles.sheet}>
        <header className={styles.head}>
          <div>
            <h2>客群配置</h2>
            <p className="sw-one-line">{about.filter(Boolean).join(' · ')}</p>
          </div>
          <IconButton Icon={X} label="关闭" onClick={() => leave(onClose)} />
        </header>
        <ConditionFields
          agent={agent}
          section={{ form, updateCreateForm: change, validation, showErrors: showsErrors }}
          schedule={schedule}
          isTimetableOpen={isTimetableOpen}
          onTimetableOpenChange={setTimetableOpen}
          onClone={() => leave(onClone)}
        />
        <footer className={styles.foot}>
          {isChanged ? (
            <Button disabled={isBusy} onClick={() => void save(false)}>
              保存
            </Button>
          ) : null}
          <Button
            tone="primary"
            className={styles.main}
            disabled={isBusy}
            aria-busy={isSaving || saving || undefined}
            onClick={() => (isChanged ? void save(true) : onSaveAndRun(form.prompt_slots))}
          >
            {isSaving || saving ? (
              <Spinner size={16} color="#fff" />
            ) : isChanged ? (
              '保存并再找一批'
            ) : (
              '再找一批'
            )}
          </Button>
        </footer>
      </div>
      <ConfirmDialog
        visible={leaving !== null}
        title={AGENT_COPY.discardTitle}
        description={AGENT_COPY.discardDescription}
        confirmText={AGENT_COPY.discardConfirm}
        cancelText={AGENT_COPY.discardCancel}
        onConfirm={() => {
          discard();
          setLeaving(null);
          leaving?.go();
        }}
        onClose={() => setLeaving(null)}
      />
    </GeneralSideSheet>
  );
}
