import { act, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { renderAgentStore, runAction } from '../testing/agent-store';

const service = testService({ as: 'complete' });
const AUTOFILL = '/agents/preferences/autofill';
const fill = { url: ' lanche.example ', fileKeys: [] };

test('never applies the result to another agent; offers it once no other form is open', async () => {
  const current = await renderAgentStore();
  act(() => current().setFormVisible(true));
  await runAction(() => current().editAgent(7));
  const { run } = current().editor!.values.form.prompt_slots;
  expect(run).toBeTruthy();
  const filling = current().startSmartFill(fill);
  await runAction(() => current().closeForm());
  await runAction(() => current().editAgent(8));
  const opened = current().editor;
  await runAction(() => filling);
  expect(current().editor).toBe(opened);

  await runAction(() => current().closeForm());
  expect(current().editor).toMatchObject({
    recordId: 7,
    smartFill: { url: 'lanche.example' },
  });
  await runAction(() => current().applyPendingAutofill());
  // Fields without a result keep their value.
  expect(current().editor?.values.form.prompt_slots).toMatchObject({
    run,
    icp: { countries: '德国,法国,波兰' },
  });

  const answer = service.hold(`POST ${AUTOFILL}`);
  const again = current().startSmartFill(fill);
  await waitFor(() => expect(current().editor?.smartFill).toBe('running'));
  await runAction(() => current().closeForm());
  expect(current().editor).toBeNull();
  await runAction(() => current().restoreForm());
  expect(current().editor?.recordId).toBe(7);
  await runAction(() => current().closeForm());
  answer();
  await runAction(() => again);
  expect(current().editor).toMatchObject({ recordId: 7, smartFill: { url: 'lanche.example' } });
});

test('a failed smart fill can be repeated; a running one is not started again', async () => {
  const current = await renderAgentStore();
  act(() => current().setFormVisible(true));
  await runAction(() => current().editAgent(8));
  service.faults.add({ path: AUTOFILL, status: 400, times: 1 });
  await runAction(() => current().startSmartFill(fill));
  expect(service.sent(`POST ${AUTOFILL}`)).toHaveLength(1);
  const answer = service.hold(`POST ${AUTOFILL}`);
  const running = current().startSmartFill(fill);
  await waitFor(() => expect(current().editor?.smartFill).toBe('running'));
  const again = current().startSmartFill(fill);
  answer();
  await runAction(() => Promise.all([running, again]));
  expect(service.sent(`POST ${AUTOFILL}`)).toHaveLength(2);
  expect(current().editor?.smartFill).toBeNull();
});

test('applies the result to the open form immediately; "fill_empty" changes only empty fields', async () => {
  const current = await renderAgentStore();
  act(() => current().setFormVisible(true));
  await runAction(() => current().editAgent(8));
  const { run } = current().editor!.values.form.prompt_slots;
  await runAction(() => current().startSmartFill({ ...fill, applyMode: 'fill_empty' }));
  expect(current().editor?.values.form.prompt_slots).toMatchObject({
    run,
    seller: { main_products: '露营灯' },
    icp: { countries: '美国,加拿大', company_types: ['进口商', '批发商'] },
    autofill_meta: { source_url: 'lanche.example' },
  });
  expect(current().editor?.smartFill).toBeNull();
});

test('normalizes an incomplete result so that the form stays usable', async () => {
  const current = await renderAgentStore();
  act(() => current().setFormVisible(true));
  await runAction(() => current().editAgent(8));
  const email_style = { enabled: true, max_words: '中' };
  const preferences = { seller: { main_products: '露营灯' }, icp: null, email_style };
  const body = { data: { preferences, fieldSources: null } };
  service.faults.add({ path: AUTOFILL, body });
  await runAction(() => current().startSmartFill({ url: '', fileKeys: ['u-complete/agent/a.pdf'] }));
  expect(current().editor?.values.form.prompt_slots.seller).toMatchObject({ main_products: '露营灯' });
  expect(current().editor?.values.form.prompt_slots.icp).not.toBeNull();
  expect(current().editor?.values.form.prompt_slots.email_style?.max_words).toBe('medium');
});

test('a section of the result replaces the old one as a whole', async () => {
  const current = await renderAgentStore();
  act(() => current().setFormVisible(true));
  await runAction(() => current().editAgent(7));
  expect(current().editor?.values.form.prompt_slots.seller?.selling_points).toBeTruthy();
  const preferences = { seller: { main_products: '露营灯' } };
  service.faults.add({ path: AUTOFILL, body: { data: { preferences } } });
  await runAction(() => current().startSmartFill(fill));
  const { seller, icp } = current().editor!.values.form.prompt_slots;
  expect([seller?.main_products, seller?.selling_points || '']).toEqual(['露营灯', '']);
  expect(icp?.countries).toBeTruthy();
});

test('keeps the preferences if there is no knowledge base to fill from', async () => {
  service.signIn('newcomer');
  const current = await renderAgentStore();
  await runAction(() => current().openNewForm());
  const before = current().editor?.values.form.prompt_slots;
  await runAction(() => current().startSmartFill({ url: ' ', fileKeys: [] }));
  expect(service.sent(`POST ${AUTOFILL}`)).toMatchObject([{ source: 'knowledge_base' }]);
  expect(current().editor).toMatchObject({ smartFill: null });
  expect(current().editor?.values.form.prompt_slots).toEqual({
    ...before,
    autofill_meta: { source_url: '' },
  });
});

test('uploads up to five files at once and stores their keys', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().openNewForm());
  const files = Array.from({ length: 7 }, (_, index) => new File(['x'], `目录 ${index}.PDF`));
  await runAction(() => current().addSmartConfigFiles(files));
  await expect
    .poll(() => current().editor?.smartConfigFiles.map(({ status }) => status))
    .toEqual(Array(5).fill('success'));
  expect(current().editor?.smartConfigFiles[0]?.fileKey).toMatch(/^u-complete\/agent\/[\w-]+\.pdf$/);
});

test('waits for uploads before a smart fill, but not for failed ones', async () => {
  const current = await renderAgentStore();
  act(() => current().setFormVisible(true));
  await runAction(() => current().openNewForm());
  service.faults.add({ path: '/storage/*', method: 'POST', status: 400, slow: 1000, times: 1 });
  await runAction(() => current().addSmartConfigFiles([new File(['x'], 'a.pdf')]));
  const fromKnowledgeBase = { url: '', fileKeys: [] };
  await runAction(() => current().startSmartFill(fromKnowledgeBase));
  expect(service.sent(`POST ${AUTOFILL}`)).toEqual([]);
  await expect.poll(() => current().editor?.smartConfigFiles[0]?.status).toBe('failed');
  await runAction(() => current().startSmartFill(fromKnowledgeBase));
  expect(current().editor?.values.form.prompt_slots.seller?.main_products).toBeTruthy();
});
