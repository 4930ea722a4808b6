import { useCallback, useMemo, useRef, useState, useEffect } from 'react';
import { getAgent } from '@/agents/calls/agents';
import { AGENT_COPY } from '@/agents/model/words';
import { deepPatch } from '@/agents/model/deep-patch';
import type {
  AcquisitionAgent,
  AgentCreateRequest,
  AgentPromptSlots,
  DeepPartial,
} from '@/agents/model/record';
import type { AgentScheduleUpdate } from '@/agents/model/schedule';
import { validateScheduleForm } from '@/agents/model/schedule-form';
import { changesOf, isAgentFormDirty, withoutSecrets } from '@/agents/model/unsaved';
import { validateAgentForm } from '@/agents/model/validation';
import { defineBegun } from '@/core/auth/begun';
import { useCreditContext } from '@/credit/store';
import { Button, IconButton } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { showFirstProblem } from '@/design/controls/scroll/come-into-view';
import { GeneralSideSheet } from '@/design/controls/sheet';
import { showGlobalErrorNotice } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { X } from 'lucide-react';
import { useStillOpen } from '@/platform/use-still-open';
import { splitValues } from '../rules/card';
import { buildEditableForm, conditionsToSave } from '../rules/editable-form';
import { ConditionFields } from './ConditionFields';
import styles from './conditions.module.css';
import { useScheduleForm } from './use-schedule-form';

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

interface BegunConditions {
  form: DeepPartial<AgentCreateRequest>;
  timetable: DeepPartial<AgentScheduleUpdate>;
}
const NOTHING_BEGUN: BegunConditions = { form: {}, timetable: {} };
/** By audience: another screen can take the drawer's place without asking, as when a notification is pressed. */
export const useBegunConditions = defineBegun<BegunConditions>('conditions', (begun) =>
  Object.keys({ ...begun.form, ...begun.timetable }).length ? withoutSecrets(begun) : null,
);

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
  const tier = useCreditContext((state) => state.memberType);
  const isMember = useNavigationContext((state) => isInActiveOrganization(state.userInfo));
  const { read, keep, drop } = useBegunConditions(agent.id);
  const [left] = useState(() => read() ?? NOTHING_BEGUN);
  const [saved, setSaved] = useState(() => buildEditableForm(agent, tier, isMember));
  const [form, setForm] = useState(() => deepPatch(saved, left.form));
  const schedule = useScheduleForm(agent.id, (stored) => deepPatch(stored, left.timetable));
  const [showsErrors, setShowsErrors] = useState(false);
  const [isTimetableOpen, setTimetableOpen] = useState(true);
  const sheet = useRef<HTMLDivElement>(null);
  const [isSaving, setSaving] = useState(false);
  /** Where the user wanted to go while something was not saved. */
  const [leaving, setLeaving] = useState<{ go: () => void } | null>(null);
  const isOpen = useStillOpen();

  const change = useCallback(
    (update: DeepPartial<AgentCreateRequest>) => setForm((now) => deepPatch(now, update)),
    [],
  );
  const validation = useMemo(() => validateAgentForm(form), [form]);
  const conditionsChanged = isAgentFormDirty(form.prompt_slots, saved.prompt_slots);
  const isChanged = conditionsChanged || schedule.isChanged;
  const isBusy = isSaving || saving || schedule.isLoading;
  /** What the user has changed, laid over the audience as it is stored. */
  const conditionsOver = (stored: AcquisitionAgent): AgentPromptSlots => {
    const opened = buildEditableForm(stored, tier, isMember);
    const changed = deepPatch(opened, changesOf(form, saved));
    return conditionsToSave(changed.prompt_slots, opened.prompt_slots, stored.prompt_slots);
  };
  const { form: timetableNow, saved: timetableSaved } = schedule;
  useEffect(() => {
    const isRead = timetableNow && timetableSaved;
    keep({
      form: changesOf(form, saved),
      timetable: isRead ? changesOf(timetableNow, timetableSaved) : left.timetable,
    });
  }, [keep, left, form, saved, timetableNow, timetableSaved]);
  const leave = (go: () => void) => (isChanged ? setLeaving({ go }) : go());

  /** Whatever is typed while this runs is not what was sent. */
  const typed = useRef({ form, timetable: schedule.form });
  useEffect(() => {
    typed.current = { form, timetable: schedule.form };
  });

  /** Conditions first: a timetable is not stored beside conditions that were refused. */
  async function store(): Promise<boolean> {
    const timetable = schedule.form;
    if (conditionsChanged) {
      // They are stored as a whole, and a phone may have changed others since.
      const newest = await getAgent<AgentPromptSlots>(agent.id);
      if (!(await onSave(conditionsOver(newest.error === undefined ? newest.data : agent)))) return false;
      // Also when the drawer has gone meanwhile: it would lie over what others change from now on.
      keep({ ...(read() ?? NOTHING_BEGUN), form: {} });
      setSaved(form);
    }
    if (schedule.isChanged && timetable) {
      const answer = await schedule.store();
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: '自动找客设置保存失败' });
        return false;
      }
      keep({ ...(read() ?? NOTHING_BEGUN), timetable: {} });
      schedule.keep(timetable);
    }
    return typed.current.form === form && typed.current.timetable === timetable;
  }

  async function save(thenRun: boolean): Promise<void> {
    if (isBusy) return;
    const isTimetableFine = !schedule.form || validateScheduleForm(schedule.form).isValid;
    const isBlocked = BLOCKING_FIELD_ERRORS.some((field) => validation.fieldErrors[field]);
    if (isBlocked || !isTimetableFine) {
      setShowsErrors(true);
      if (!isTimetableFine) setTimetableOpen(true);
      return void showFirstProblem(sheet.current);
    }
    setSaving(true);
    const isDone = await store();
    setSaving(false);
    if (!isDone || !isOpen()) return;
    if (thenRun) onSaveAndRun(form.prompt_slots);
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
      <GeneralModal
        visible={leaving !== null}
        type="confirm"
        title={AGENT_COPY.discardTitle}
        description={AGENT_COPY.discardDescription}
        confirmText={AGENT_COPY.discardConfirm}
        cancelText={AGENT_COPY.discardCancel}
        onConfirm={() => {
          drop();
          setLeaving(null);
          leaving?.go();
        }}
        onClose={() => setLeaving(null)}
      />
    </GeneralSideSheet>
  );
}
