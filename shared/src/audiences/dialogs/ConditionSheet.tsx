import { X } from 'lucide-react';
import { useMemo, useRef, useState } from 'react';
import { hasResultNotices } from '@/agents/calls/push-preferences';
import type { AcquisitionAgent, AgentPromptSlots } from '@/agents/model/record';
import { validateScheduleForm } from '@/agents/model/schedule-validation';
import { validateAgentForm } from '@/agents/model/validation';
import { AGENT_COPY } from '@/agents/model/texts';
import { Button, IconButton } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { scrollToFirstError } from '@/design/controls/scroll/scroll-to-error';
import { GeneralSideSheet } from '@/design/controls/sheet';
import { splitValues } from '../rules/card';
import { ConditionFields } from './ConditionFields';
import styles from './conditions.module.css';
import { useConditions } from './use-conditions';

export interface ConditionSheetProps {
  visible: boolean;
  agent: AcquisitionAgent;
  onClose: () => void;
  /** Saves the conditions and returns whether that succeeded. Shows errors itself. */
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>;
  /** Asks for another run. Called when nothing is unsaved. */
  onRun: () => void;
  /** Opens the form for a new audience with a copy of these conditions. */
  onClone: () => void;
}

/** The only conditions whose errors prevent saving; audiences are created without the other fields too. */
const BLOCKING_FIELD_ERRORS = ['run.target_lead_count'] as const;

/** The drawer with an audience's conditions and schedule. Needs the stored draft: `AudienceConditionDrawer` loads it first. */
export function ConditionSheet({ agent, visible, onClose, onSave, onRun, onClone }: ConditionSheetProps) {
  const {
    form,
    change,
    schedule,
    hasChanges,
    isSaving,
    closingDiscardsEdits,
    save: saveChanges,
    discard,
  } = useConditions(agent, onSave, visible);
  const [showsErrors, setShowsErrors] = useState(false);
  const [isScheduleOpen, setScheduleOpen] = useState(true);
  const sheet = useRef<HTMLDivElement>(null);
  const schedulePart = useRef<HTMLDivElement>(null);
  /** The action to continue with once the user has discarded the unsaved edits. */
  const [leaving, setLeaving] = useState<{ proceed: () => void } | null>(null);

  const validation = useMemo(() => validateAgentForm(form), [form]);
  const isBusy = isSaving || schedule.isLoading;
  // Edits that are being saved are not discarded, so the user can leave without a question.
  const leave = (proceed: () => void) => (closingDiscardsEdits ? setLeaving({ proceed }) : proceed());

  async function save(proceed: () => void): Promise<void> {
    if (isBusy) return;
    const isScheduleValid =
      !schedule.value ||
      validateScheduleForm(schedule.value, { appPushEnabled: await hasResultNotices() }).isValid;
    const isBlocked = BLOCKING_FIELD_ERRORS.some((field) => validation.fieldErrors[field]);
    if (isBlocked || !isScheduleValid) {
      setShowsErrors(true);
      if (!isScheduleValid) setScheduleOpen(true);
      // The conditions above the schedule may show errors that do not prevent saving.
      return void scrollToFirstError((isScheduleValid ? sheet : schedulePart).current);
    }
    if (await saveChanges()) proceed();
  }

  const { icp, seller } = agent.prompt_slots ?? {};
  const summary = [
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
            <p className="sw-one-line">{summary.filter(Boolean).join(' · ')}</p>
          </div>
          <IconButton Icon={X} label="关闭" onClick={() => leave(onClose)} />
        </header>
        <ConditionFields
          agent={agent}
          section={{ form, updateForm: change, validation, showErrors: showsErrors }}
          schedule={schedule}
          scheduleRef={schedulePart}
          isScheduleOpen={isScheduleOpen}
          onScheduleOpenChange={setScheduleOpen}
          // A copy made during the save would have the old conditions.
          onClone={isSaving ? null : () => leave(onClone)}
        />
        <footer className={styles.foot}>
          {hasChanges ? (
            <Button disabled={isBusy} onClick={() => void save(onClose)}>
              保存
            </Button>
          ) : null}
          <Button
            tone="primary"
            className={styles.main}
            disabled={isBusy}
            aria-busy={isSaving || undefined}
            onClick={() => (hasChanges ? void save(onRun) : onRun())}
          >
            {isSaving ? <Spinner size={16} color="#fff" /> : hasChanges ? '保存并再找一批' : '再找一批'}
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
          leaving?.proceed();
        }}
        onClose={() => setLeaving(null)}
      />
    </GeneralSideSheet>
  );
}
