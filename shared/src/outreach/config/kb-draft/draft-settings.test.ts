import { expect, test } from 'vitest';
import { deepPatch } from '@/platform/deep-patch';
import type { OutreachKbDraft } from '../../model/config-draft';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import {
  buildEditedApplyPayload,
  buildKbPreviewCompareModel,
  createKbPreviewEditState,
  mergePromptSlots,
  readFormSettings,
  type DraftSettings,
} from './draft-settings';

const slots = mergeOutreachPromptSlots({
  email: { signature: '旧签名' },
  prospect: {
    target_profile_description: '欧洲照明进口商',
    targeting: { mode: 'fixed', countries: ['us', 'de'], contact_requirements: ['decision_maker'] },
  },
});
const [first] = slots.email.email_designer.steps;
first!.attachments = [{ id: 'a', kind: 'content', name: '目录', file_key: 'k' }];
const current = readFormSettings(slots);
const compare = (patch: unknown, currentSlots = slots) =>
  buildKbPreviewCompareModel({
    data: { patch } as OutreachKbDraft,
    currentSlots,
    agentName: 'Luna',
    avatarUrl: '',
  });

const targeting = (change: object) => ({ prospect: { targeting: change } });
const mails = (...steps: object[]) => ({ email: { email_designer: { steps } } });

test.each<[string, unknown, Partial<DraftSettings>]>([
  ['nothing that is reviewed', { schedule: { channels: ['email'] }, name: 'x' }, {}],
  ['a text instead of settings', 'text', {}],
  ['the current mode', targeting({ mode: 'fixed' }), {}],
  ['another mode', targeting({ mode: 'profile' }), { mode: 'profile' }],
  ['a mode by its name', targeting({ mode: '描述画像筛选' }), { mode: 'profile' }],
  ['a requirement by its name', targeting({ contact_requirements: ['有决策人职位'] }), {}],
  ['the same countries by name', targeting({ countries: ['美国', 'DE'] }), {}],
  ['countries in another order', targeting({ countries: ['de', 'us'] }), { countries: ['de', 'us'] }],
  ['a country twice', targeting({ countries: ['法国', 'fr', 'BR'] }), { countries: ['fr', 'br'] }],
  ['no country', targeting({ countries: [] }), { countries: [] }],
  ['no restriction of countries', targeting({ countries: ['不限'] }), { countries: [] }],
  ['"—" and a country', targeting({ countries: ['—', '法国'] }), { countries: ['fr'] }],
  ['null for countries', targeting({ countries: null }), { countries: [] }],
  ['an empty profile', { prospect: { target_profile_description: ' ' } }, { target_profile_description: '' }],
  ['another signature', { email: { signature: '新签名' } }, { signature: '新签名' }],
  ['no mails', mails(), {}],
])('a draft with %s changes %o', (_, patch, changes) => {
  const { changed, after } = compare(patch);
  expect(Object.fromEntries(changed.map((name) => [name, after[name]]))).toEqual(changes);
});

test('merges mails by index and keeps what the draft leaves empty', () => {
  const attachments = [{ id: 'b', kind: 'content', name: '报价', file_key: 'q' }];
  const patch = mails(
    { id: 'a', title: '交期', tone: '简洁高效', content_points: [' '], notes: 'n', attachments: [{}] },
    { content_points: ['案例'], notes: '', attachments },
  );
  const [own, second] = current.steps;
  expect(mergePromptSlots(current, patch).steps).toEqual([
    { ...own, title: '交期', tone: 'concise', notes: 'n' },
    { ...second, content_points: ['案例'], attachments },
  ]);
});

test('selects no option for an unknown mode or tone, and applies the default', () => {
  const inProfileMode = deepPatch(slots, { prospect: { targeting: { mode: 'profile' } } });
  const patch = { ...targeting({ mode: 'other' }), ...mails({ tone: 'friendly' }, { tone: 'other' }) };
  const model = compare(patch, inProfileMode);
  expect(model.changed).toEqual(['mode', 'steps']);
  expect([model.after.mode, ...model.after.steps.map(({ tone }) => tone)]).toEqual([
    undefined,
    'friendly',
    undefined,
  ]);
  const payload = buildEditedApplyPayload({ patch, model, edits: createKbPreviewEditState(model) });
  expect(payload.patch).toMatchObject({
    prospect: { targeting: { mode: 'fixed' } },
    email: { email_designer: { steps: [{ tone: 'friendly' }, { tone: 'professional' }] } },
  });
});

test('compares requirements that are stored by name', () => {
  const stored = deepPatch(slots, { prospect: { targeting: { contact_requirements: ['有决策人职位'] } } });
  expect(compare(targeting({ contact_requirements: ['decision_maker'] }), stored).changed).toEqual([]);
});

test('applies only reviewed settings and the channels, with the edits of the user', () => {
  const patch = {
    name: '新名字',
    company: { company_name: 'X' },
    schedule: { channels: ['linkedin'], execution_mode: 'full_auto', email_account_id: 9 },
    prospect: { sea_group_ids: [9], targeting: { countries: ['美国', 'DE'], company_types: ['批发商'] } },
    email: {
      signature: '旧签名',
      allow_images: true,
      email_designer: { authoring_mode: 'template', steps: [{ content_points: ['案例'] }] },
    },
  };
  const model = compare(patch);
  const steps = model.after.steps.map((step) => ({ ...step, content_points: [] }));
  const edits = { afterAgentName: ' Luna ', settings: { ...model.after, steps } };
  const payload = buildEditedApplyPayload({ patch, model, edits });
  expect(payload.name).toBeUndefined();
  expect(deepPatch(slots, payload.patch)).toEqual({
    ...slots,
    prospect: {
      ...slots.prospect,
      targeting: { ...slots.prospect.targeting, company_types: ['批发商'] },
    },
    email: { ...slots.email, email_designer: { ...slots.email.email_designer, steps } },
    schedule: { ...slots.schedule, channels: ['linkedin'] },
  });
});
