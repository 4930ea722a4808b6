import { expect, test } from 'vitest';
import { approvalOf, completeDrafts, draftOrigin, hasLocalEdits } from './edits';
import { persistStepDrafts } from './persist-step-drafts';
import { createStepDrafts } from './step-drafts';

const settled = () => new Promise((done) => setTimeout(done));
const save = async () => {
  window.dispatchEvent(new Event('pagehide'));
  await settled();
};
/** Opens a window; all share the device. */
function openWindow() {
  const store = createStepDrafts();
  persistStepDrafts(store, 'ann');
  return { ...store.getState(), plans: () => store.getState().plans };
}

test('shares edits between windows until their mails are decided, but not the choice to send at once', async () => {
  const [one, other] = [openWindow(), openWindow()];
  await settled();
  // An emptied subject is not kept.
  one.change('w', 'first', { subject: '', body: '<p>Mine</p>', isImmediate: true });
  one.change('v', 'first', { subject: 'Hello' });
  await save();
  const v = { first: { subject: 'Hello' } };
  expect(other.plans()).toEqual({ w: { first: { body: '<p>Mine</p>' } }, v });
  other.change('w', 'second', { subject: 'Hi' });
  other.change('w', 'second', { body: '<p>Mine</p>' });
  await save();
  const second = { subject: 'Hi', body: '<p>Mine</p>' };
  expect(one.plans()['w']).toMatchObject({ first: { body: '<p>Mine</p>' }, second });

  const later = openWindow();
  // Typed before the stored edits were read.
  later.change('w', 'first', { subject: 'Newest' });
  await settled();
  expect(later.plans()['w']).toMatchObject({ first: { subject: 'Newest' }, second });

  await save();
  other.discard('w', ['first', 'second']);
  await save();
  expect(one.plans()).toEqual({ v });
});

test.each([{ subject: 'Mine' }, { body: '<p>Mine</p>' }])(
  'after the assistant has rewritten a mail, the edit %o is approved with the rest of the original one',
  (edit) => {
    const { change, plans } = openWindow();
    const step = { step_key: 'first', status: 'AWAITING_APPROVAL', subject: 'New', full_text: '<p>New</p>' };
    const plan = { workflow_id: 'w', steps: [step] };
    const over = { subject: 'Lamps', body: '<p>Hi</p>' };
    change('w', 'first', { over, ...edit });
    expect(approvalOf(plan, completeDrafts(plans()['w'], plan)).edits).toEqual({
      first: { ...over, ...edit },
    });
    // Typed back, it counts as unedited.
    change('w', 'first', over);
    expect(completeDrafts(plans()['w'], plan)).toEqual({ first: {} });
  },
);

test('a mail of which only a preview is known keeps its text when its subject was edited', () => {
  const step = { step_key: 'first', status: 'AWAITING_APPROVAL', subject: 'Lamps', preview_text: 'Hi' };
  const plan = { workflow_id: 'w', steps: [step] };
  const drafts = { first: { ...draftOrigin(plan, step), subject: 'Mine' } };
  expect(approvalOf(plan, completeDrafts(drafts, plan)).edits).toEqual({ first: { subject: 'Mine' } });
  // The assistant may also have removed the mail.
  expect(completeDrafts(drafts, { ...plan, steps: [] })).toEqual(drafts);
});

test('a plan has local edits while a picture is uploaded or an edited mail awaits approval', () => {
  const plans = { w: { first: { subject: 'Mine' }, second: { isImmediate: true } } };
  const hasEdits = (step_key: string, status: string, pictureUploads = {}) =>
    hasLocalEdits({ plans, pictureUploads }, { workflow_id: 'w', steps: [{ step_key, status }] });
  expect(hasEdits('first', 'AWAITING_APPROVAL')).toBe(true);
  expect(hasEdits('first', 'PENDING')).toBe(false);
  expect(hasEdits('second', 'AWAITING_APPROVAL')).toBe(false);
  expect(hasEdits('second', 'AWAITING_APPROVAL', { w: ['second'] })).toBe(true);
  const store = createStepDrafts();
  for (const workflow of ['v', 'w', 'x']) store.getState().setPictureUploading(workflow, 'first', true);
  store.getState().setPictureUploading('x', 'first', false);
  expect(store.getState().pictureUploads).toEqual({ v: ['first'], w: ['first'] });
});
