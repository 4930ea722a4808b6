import type { StoreApi } from 'zustand';
import { applyChange, type Change } from '@/platform/change';
import { onFirstUse } from '@/platform/on-first-use';
import type { AuthContextValue } from '../auth';
import type { ApiResult } from '../http';
import { withoutSecrets } from '../storage/without-secrets';
import type { FormEdits } from './form-edits';
import { editsOf, hasEdits, isEditedSince, replaceEdits, showNewest, type RecordForm } from './record-form';

/** An opened form of a store. */
export interface FormSession<Values extends object> extends RecordForm<Values> {
  /** Unique for each opening, so that a late response never changes another form. */
  key: number;
  /** Its user, since parked forms may outlive the store. */
  userId: string;
  /** Null for a new record. */
  recordId: number | null;
  /** The record belongs to a colleague. */
  isReadOnly: boolean;
  /** The form when the running save began; null if none is running. */
  saving: RecordForm<Values> | null;
}

/** Whether closing a form would discard edits. Those that are being saved are kept. */
export const closingDiscardsEdits = <Values extends object>(session: FormSession<Values> | null): boolean =>
  session?.saving ? isEditedSince(session, session.saving) : hasEdits(session);

interface FormStore<Session> {
  getState: () => { editor: Session | null };
  setState: (state: { editor: Session | null }) => void;
  subscribe: (onChange: () => void) => () => void;
}
interface Options<Session> {
  /** Part of the name under which edits are stored on the device. */
  kind: string;
  /** Contains the parked forms, if they outlive the store. */
  parked?: Map<number, Session>;
  /** Whether something other than a save is pending for a form, which is then parked even without edits. */
  isBusy?: (session: Session) => boolean;
}

/** Unique for the page, because parked forms may outlive their store. */
let lastKey = 0;

export type FormSessions<Values extends object, Session extends FormSession<Values>> = ReturnType<
  typeof createFormSessions<Values, Session>
>;

/**
 * Manages the open form of a store (`editor`) and the parked ones: forms that were left with unsaved edits, or while something
 * was pending for them. They reopen with their record.
 */
export function createFormSessions<Values extends object, Session extends FormSession<Values>>(
  store: FormStore<Session>,
  auth: StoreApi<AuthContextValue>,
  { kind, parked = new Map<number, Session>(), isBusy = () => false }: Options<Session>,
) {
  const currentUser = () => auth.getState().authData?.userId ?? '';
  const current = () => store.getState().editor;
  /** The open form and the parked ones. */
  function all(userId = currentUser()): Session[] {
    const editor = current();
    const own = [...parked.values()].filter((session) => session.userId === userId);
    return editor ? [editor, ...own] : own;
  }
  const find = (key: number) => all().find((session) => session.key === key);

  const isKept = (session: Session) => session.saving !== null || isBusy(session) || hasEdits(session);
  function parkIfKept(session: Session): void {
    if (isKept(session)) parked.set(session.key, session);
    else parked.delete(session.key);
  }
  /** Shows a form, or none, in place of the open one. */
  function show(session: Session | null): void {
    const editor = current();
    if (editor?.key === session?.key) return;
    if (editor) parkIfKept(editor);
    if (session) parked.delete(session.key);
    store.setState({ editor: session });
  }
  /** Removes a form with its edits. */
  function drop(key: number): void {
    parked.delete(key);
    if (current()?.key === key) store.setState({ editor: null });
  }
  function change(
    key: number,
    update: Change<Partial<Session> | Partial<FormSession<Values>>, Session>,
  ): void {
    const editor = current();
    const session = editor?.key === key ? editor : parked.get(key);
    if (!session) return;
    const changed = { ...session, ...applyChange(update, session) };
    if (session === editor) store.setState({ editor: changed });
    // A parked form is dropped once nothing is left to keep, for example after it was saved.
    else parkIfKept(changed);
  }
  /** For the functions of `record-form.ts`. */
  const handleOf = (key: number) => ({
    read: () => find(key),
    change: (fields: Partial<RecordForm<Values>>) => change(key, fields),
  });

  /** Starts storing the edits of existing records on the device, and following those of other windows. */
  const startStoringEdits = onFirstUse(async () => {
    const userId = currentUser();
    // A guest who signs in keeps this store. After an error, the next call tries again.
    if (!userId) throw new Error('No user is signed in');
    const { persistUserDrafts } = await import('../auth/persist-user-drafts');
    return persistUserDrafts<FormEdits<Values>>(auth, kind, {
      // Changes of parked forms are written with the store's next change, such as the list's update after a save.
      subscribe: store.subscribe,
      read: () =>
        Object.fromEntries(
          all(userId).flatMap((session) => {
            const edits = editsOf(session);
            return session.recordId === null ? [] : [[session.recordId, edits && withoutSecrets(edits)]];
          }),
        ),
      isSending: () => all(userId).some(({ saving }) => saving),
      /** Without `edits`, the other window has saved or discarded them: parked forms drop theirs, the open form stays as it is. */
      onRemoteChange(id, edits) {
        for (const session of all(userId)) {
          if (session.recordId !== Number(id) || session.saving || isBusy(session)) continue;
          if (edits || session !== current()) change(session.key, replaceEdits(session, edits ?? {}));
        }
      },
    });
  });

  return {
    all,
    find,
    change,
    handleOf,
    show,
    drop,
    /** The fields that each form has when it opens. */
    newSession(recordId: number | null, values: Values): FormSession<Values> {
      lastKey += 1;
      const userId = currentUser();
      return { key: lastKey, userId, recordId, isReadOnly: false, values, saved: values, saving: null };
    },
    /** Opens a form and applies the edits in `restored`, which `findStoredEdits` has found. */
    open(session: Session): void {
      show(session);
      // `showNewest` also applies restored edits.
      if (session.restored) showNewest(handleOf(session.key), session.values);
    },
    /**
     * Shows the open or parked form of a record, or of a new one (null), and returns it if there is one. An open form with nothing
     * to keep does not count, so its record is read again.
     */
    reopen(recordId: number | null): Session | undefined {
      const session = all().find((form) => form.recordId === recordId && isKept(form));
      if (session) show(session);
      return session;
    },
    /** Removes the forms of a deleted record. */
    dropRecord(recordId: number): void {
      for (const session of all()) if (session.recordId === recordId) drop(session.key);
    },
    /** Reads a form's record again and shows what other devices have changed. */
    async refresh({ key, saved }: Session, read: () => Promise<ApiResult<Partial<Values>>>): Promise<void> {
      const newest = await read();
      const session = find(key);
      // A form that was saved meanwhile is newer than this response.
      if (newest.error !== undefined || !session || session.saving || session.saved !== saved) return;
      showNewest(handleOf(key), newest.data);
    },
    /** Runs `send`, unless this form is already being saved (null). */
    async save<Result>(
      { key, values, saved, restored }: Session,
      send: () => Promise<Result | null>,
    ): Promise<Result | null> {
      if (find(key)?.saving) return null;
      change(key, { saving: { values, saved, restored } });
      return send().finally(() => change(key, { saving: null }));
    },
    /** Finds the edits that the device has stored. The first call also starts storing them, so call it before a record's form opens. */
    findStoredEdits: (recordId: number): Promise<FormEdits<Values> | undefined> =>
      startStoringEdits()
        .then((drafts) => drafts?.find(String(recordId)))
        .catch(() => undefined),
  };
}
