import { beforeEach, expect, test } from 'vitest';
import { Toast } from '@/platform/toast';
import { editsOf, prepareSave, replaceEdits, showNewest, showSaved, type RecordForm } from './record-form';

interface Values {
  form: { name: string; note: string };
  /** Null until it is loaded. */
  schedule: { time: string; robot_secret?: string } | null;
}
const stored: Values = { form: { name: 'A', note: '' }, schedule: { time: '9' } };
let form: RecordForm<Values>;
const handle = {
  read: () => form,
  change: (fields: Partial<RecordForm<Values>>) => Object.assign(form, fields),
};
const write = (fields: Partial<Values['form']>) =>
  handle.change({ values: { ...form.values, form: { ...form.values.form, ...fields } } });
const changedElsewhere = (fields: Partial<Values['form']>): Values => ({
  ...stored,
  form: { ...stored.form, ...fields },
});
beforeEach(() => {
  form = { values: stored, saved: stored };
});

test('nothing is saved over a field that another device has changed too, until the user has seen it', async () => {
  write({ name: 'mine' });
  const save = (newest: Values) => prepareSave(handle, form, async () => ({ data: newest, status: 200 }));
  expect(await save(changedElsewhere({ name: 'theirs', note: 'x' }))).toBeNull();
  expect(form.values.form).toEqual({ name: 'mine', note: 'x' });
  const prepared = await save(changedElsewhere({ name: 'theirs', note: 'x' }));
  expect(prepared?.data).toMatchObject({
    values: { form: { name: 'mine' } },
    saved: { form: { name: 'theirs' } },
  });
  const takeTheirs = Toast.getState().message?.props?.action?.onPress;
  takeTheirs?.();
  expect(form.values.form).toEqual({ name: 'theirs', note: 'x' });
  expect(editsOf(form)).toBeUndefined();
});

test('what was typed during a save stays unsaved', () => {
  write({ name: 'sent' });
  const sent = form.values;
  write({ note: 'later' });
  showSaved(handle, { values: sent, saved: stored }, { form: { name: 'Sent', note: '' } });
  expect(form.values.form).toEqual({ name: 'Sent', note: 'later' });
  expect(editsOf(form)).toEqual({ form: { note: 'later', before: { note: '' } } });
});

test('restored edits are applied to the newest values, once their part of the record is loaded', () => {
  const edits = {
    form: { name: 'mine', before: { name: 'A' } },
    schedule: { time: '7', before: { time: '9' } },
  };
  const saved = { ...stored, schedule: null };
  form = { values: saved, saved, restored: edits };
  const hasConflict = showNewest(handle, { ...changedElsewhere({ note: 'x' }), schedule: null });
  expect(hasConflict).toBe(false);
  expect(form.values).toEqual({ form: { name: 'mine', note: 'x' }, schedule: null });
  expect(editsOf(form)).toEqual(edits);
  showNewest(handle, { schedule: { time: '9' } });
  expect(form.values.schedule).toEqual({ time: '7' });
  expect(form.restored).toBeUndefined();
});

test('edits from another window replace those here, except for secrets, which are not on the device', () => {
  write({ name: 'here' });
  handle.change({ values: { ...form.values, schedule: { time: '9', robot_secret: 'k' } } });
  expect(replaceEdits(form, { form: { note: 'there', before: { note: '' } } }).values).toEqual({
    form: { name: 'A', note: 'there' },
    schedule: { time: '9', robot_secret: 'k' },
  });
});
