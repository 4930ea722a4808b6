import { hasEdits } from '@/core/forms/record-form';
import { emailStep } from '../../../../../service/agents/email-step';
import type { AgentRecord } from '../../../../../service/agents/records';
import { notifications } from '../../../../../service/agents/schedule';
import { agents } from '../../../../../service/agents/seed';
import type { World } from '../../../../../service/core/world';
import { IDS, KINDS, type Kind, type SettingsForms } from './settings-forms';
import { valueAt, withValueAt } from './value-at';

const MAILS = 'prompt_slots.email.email_designer.steps';
const ADDRESS = 'notification.notify_email';
const PATHS: Record<Kind, readonly string[]> = {
  assistant: [
    'name',
    'prompt_slots.prospect.target_profile_description',
    'prompt_slots.email.signature',
    'prompt_slots.sender.value_props',
    `${MAILS}.0.notes`,
    `${MAILS}.1.notes`,
    `${MAILS}.2.notes`,
    ADDRESS,
  ],
  agent: [
    'name',
    'description',
    'prompt_slots.seller.selling_points',
    'prompt_slots.icp.purchased_products',
    ADDRESS,
  ],
};
/** For so long after another device's change, a save that was already on its way may still overwrite it. */
const RACE_MS = 15_000;

/** What was typed into a field, and what the service has stored. */
interface Field {
  kind: Kind;
  path: string;
  /** Mails are saved as one list. */
  isMail: boolean;
  /** All values that the user has typed. */
  typedValues: Set<string>;
  /** Those that were saved. */
  savedValues: Set<string>;
  /** Typed last, and neither saved nor discarded. */
  pending?: string | undefined;
  /** `pending` when the last save began, until it is saved. */
  submitted?: string | undefined;
  /** The service's value when it was last checked. */
  stored: string;
  /** When another device has changed it. */
  changedAt: number;
  /** The user has not seen that change. */
  isUnseen: boolean;
  /**
   * Typed during a save. If the response has another value, the form keeps the user's without asking: it cannot tell another device's
   * change from a value that the service has only tidied up.
   */
  isTypedWhileSaving: boolean;
  /**
   * A value that was saved, and replaced by another device before the client received the response. The form may keep it as an
   * unsaved change.
   */
  replacedDuringSave?: string;
}

/** Follows what the user and another device do to the fields of the edited records, and finds what is saved or shown wrongly. */
export function followFields(world: World, forms: SettingsForms) {
  const recordOf = (kind: Kind): AgentRecord => world.get(agents).find(({ id }) => id === IDS[kind][0])!;
  const storedAt = (kind: Kind, path: string): string =>
    String(
      path === ADDRESS
        ? (world.get(notifications)[IDS[kind][0]]?.['notify_email'] ?? null)
        : valueAt(recordOf(kind), path),
    );
  const fields = KINDS.flatMap((kind) =>
    PATHS[kind].map((path): Field => ({
      kind,
      path,
      isMail: path.startsWith(MAILS),
      typedValues: new Set<string>(),
      savedValues: new Set<string>(),
      stored: storedAt(kind, path),
      changedAt: 0,
      isUnseen: false,
      isTypedWhileSaving: false,
    })),
  );
  const mails = fields.filter(({ isMail }) => isMail);
  const fieldsOf = (kind: Kind) => fields.filter((field) => field.kind === kind);

  const problems: string[] = [];
  /** How many values the client has saved. */
  let savedCount = 0;
  const runningSaves: Record<Kind, number> = { assistant: 0, agent: 0 };
  /** Also while another form is open. */
  const isSaving = (kind: Kind): boolean => runningSaves[kind] > 0;

  /** Numbers the new values, and selects the fields. */
  let count = 0;
  const nextField = (kind: Kind): Field => fieldsOf(kind)[count % PATHS[kind].length]!;
  /** A value that no other step uses. */
  const newValue = ({ path }: Field, by: string): string => {
    count += 1;
    return path === ADDRESS ? `${by}${count}@lanche.example` : `${by}${count}`;
  };

  /** To be called after a change on another device. */
  function noteChange(changed: readonly Field[]): void {
    for (const field of changed) {
      if (isSaving(field.kind) && field.savedValues.has(field.stored))
        field.replacedDuringSave = field.stored;
      const stored = storedAt(field.kind, field.path);
      if (stored !== field.stored) Object.assign(field, { stored, isUnseen: true });
    }
    const savedTogether = changed.some(({ isMail }) => isMail) ? mails : changed;
    for (const field of savedTogether) field.changedAt = Date.now();
  }

  /** Checks a value that the client has saved. */
  function checkSaved(field: Field, now: string): void {
    const isRace = Date.now() - field.changedAt < RACE_MS;
    const change = `${field.kind}: ${field.path} from ${field.stored} to ${now}`;
    if (!field.typedValues.has(now)) {
      // Mails are saved as one list, so a late save also resets those that the user has not touched.
      if (!isRace || !field.isMail) problems.push(`changed an untouched field of the ${change}`);
    } else if (field.savedValues.has(now) && !isRace)
      problems.push(`brought back an earlier value: ${change}`);
    else if (field.isUnseen && !isRace && !field.isTypedWhileSaving)
      problems.push(`replaced without a question the ${change}`);
  }

  return {
    problems,
    isSaving,
    savedCount: () => savedCount,
    typed: () => fields.flatMap(({ typedValues }) => [...typedValues]),
    hasPending: (kind: Kind) => fieldsOf(kind).some(({ pending }) => pending),

    /** Types into the next field of the open form. */
    type(kind: Kind): void {
      const field = nextField(kind);
      const value = newValue(field, 'user');
      field.typedValues.add(value);
      field.pending = value;
      field.isTypedWhileSaving = isSaving(kind);
      forms.type(kind, field.path, value);
    },
    save(kind: Kind): void {
      runningSaves[kind] += 1;
      for (const field of fieldsOf(kind)) field.submitted = field.pending;
      void forms.save(kind).finally(() => (runningSaves[kind] -= 1));
    },
    discard(kind: Kind): void {
      // What is being saved stays.
      const isSent = forms.editorOf(kind)?.saving;
      for (const field of fieldsOf(kind)) field.pending = isSent ? field.submitted : undefined;
      forms.discard(kind);
    },
    /**
     * Forgets what was typed into the open forms where another value has taken its place: another device's, or one that was saved
     * after the form was discarded.
     */
    forgetReplaced(): void {
      for (const field of fields) {
        const form = forms.valuesOf(field.kind);
        const hasOther = field.changedAt || field.savedValues.size;
        if (form && hasOther && valueAt(form, field.path) !== field.pending) field.pending = undefined;
      }
    },
    /** Notes which changes of other devices the user sees. `isAsked`: a notice asks him which values to keep. */
    look(isAsked: boolean): void {
      for (const field of fields) {
        const form = forms.valuesOf(field.kind);
        if (isAsked || (form && String(valueAt(form, field.path)) === field.stored)) field.isUnseen = false;
      }
    },

    /** Another device changes the next field. */
    changeElsewhere(kind: Kind): void {
      const field = nextField(kind);
      const value = newValue(field, 'other');
      if (field.path === ADDRESS)
        Object.assign((world.get(notifications)[IDS[kind][0]] ??= {}), {
          notify_email_enabled: true,
          notify_email: value,
        });
      else Object.assign(recordOf(kind), withValueAt(recordOf(kind), field.path, value));
      noteChange([field]);
    },
    /** Another device replaces all mails by new ones, as "恢复默认配置" does. */
    restoreMailsElsewhere(): void {
      count += 1;
      const steps = [1, 2, 3].map((number) => ({
        ...emailStep(number, '', 'friendly', ['要点'], []),
        id: `default-${count}-${number}`,
      }));
      Object.assign(recordOf('assistant'), withValueAt(recordOf('assistant'), MAILS, steps));
      noteChange(mails);
    },

    /** Checks the stored records. To be called after each request of the client that changes something. */
    checkRecords(): void {
      for (const field of fields) {
        const now = storedAt(field.kind, field.path);
        if (now === field.stored) continue;
        savedCount += 1;
        checkSaved(field, now);
        // The stored value is now the user's own, even if the save has replaced a change that it could not know of.
        field.isUnseen = false;
        field.stored = now;
        field.savedValues.add(now);
        if (field.pending === now) field.pending = undefined;
        if (field.submitted === now) field.submitted = undefined;
      }
      const { length } = valueAt(recordOf('assistant'), MAILS) as unknown[];
      if (length !== mails.length) problems.push(`mails were added: ${length} instead of ${mails.length}`);
    },
    /** Checks an open form after everything has settled. */
    checkForm(kind: Kind): void {
      const form = forms.valuesOf(kind);
      for (const { path, pending, stored, replacedDuringSave } of fieldsOf(kind)) {
        const value = String(valueAt(form, path));
        const expected = pending ?? stored;
        if (value !== expected && value !== replacedDuringSave)
          problems.push(`the form of the ${kind} is wrong: ${path} is ${value}, not ${expected}`);
      }
      const mayHaveEdits = fieldsOf(kind).some(
        ({ pending, replacedDuringSave }) => pending ?? replacedDuringSave,
      );
      if (hasEdits(forms.editorOf(kind)) && !mayHaveEdits)
        problems.push(`the ${kind} has unsaved changes: though there are none`);
    },
  };
}
