import { expect, test } from 'vitest';
import { hasLocalEdits } from './edits';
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
  one.change('w', 'first', { subject: 'Mine', isImmediate: true });
  await save();
  expect(other.plans()).toEqual({ w: { first: { subject: 'Mine' } } });
  other.change('w', 'second', { subject: 'Hi' });
  other.change('w', 'second', { body: '<p>Mine</p>' });
  await save();
  const second = { subject: 'Hi', body: '<p>Mine</p>' };
  expect(one.plans()['w']).toMatchObject({ first: { subject: 'Mine' }, second });

  const later = openWindow();
  // Typed before the stored edits were read.
  later.change('w', 'first', { subject: 'Newest' });
  await settled();
  expect(later.plans()['w']).toMatchObject({ first: { subject: 'Newest' }, second });

  await save();
  other.discard('w', ['first', 'second']);
  await save();
  expect(one.plans()).toEqual({});
});

test('a plan has local edits while a picture is uploaded or an edited mail awaits approval', () => {
  const plans = { w: { first: { subject: 'Mine' }, second: { isImmediate: true } } };
  const hasEdits = (step_key: string, status: string, pictureUploads = {}) =>
    hasLocalEdits({ plans, pictureUploads }, { workflow_id: 'w', steps: [{ step_key, status }] });
  expect(hasEdits('first', 'AWAITING_APPROVAL')).toBe(true);
  expect(hasEdits('first', 'PENDING')).toBe(false);
  expect(hasEdits('second', 'AWAITING_APPROVAL')).toBe(false);
  expect(hasEdits('second', 'AWAITING_APPROVAL', { w: ['second'] })).toBe(true);
});
