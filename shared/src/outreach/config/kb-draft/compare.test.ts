import { expect, test } from 'vitest';
import { mergeOutreachPromptSlots } from '../../model/default-form';
import type { OutreachPromptSlots } from '../../model/form';
import { buildKbPreviewCompareModel, COUNTRIES_PATH, SIGNATURE_PATH } from './compare';
import { buildReviewedPatch } from '../reviewed-patch';
import {
  buildEditedApplyPayload,
  createKbPreviewEditState,
  pickShownChanges,
  type KbPreviewEditState,
} from './edits';
import type { KbApplyPayload } from './props';

const current = mergeOutreachPromptSlots({
  email: { signature: '旧签名' },
  prospect: {
    target_profile_description: '欧洲照明进口商',
    targeting: { mode: 'fixed', countries: ['us', 'de'], contact_requirements: ['decision_maker'] },
  },
});

/** Compares a draft with the form and applies the user's edits to it. */
function preview(
  patch: unknown,
  edit: (edits: KbPreviewEditState) => Partial<KbPreviewEditState> = () => ({}),
) {
  const model = buildKbPreviewCompareModel({
    data: { patch } as never,
    currentSlots: current,
    agentName: ' ',
    avatarUrl: '',
  });
  const edits = createKbPreviewEditState(model);
  const payload = buildEditedApplyPayload({ patch, model, edits: { ...edits, ...edit(edits) } });
  return { model, edits, payload };
}
const targeting = (change: object) => ({ prospect: { targeting: change } });
const fieldsOf = (patch: unknown) =>
  preview(patch).model.sections.flatMap<unknown>((section) =>
    section.kind === 'fields'
      ? section.fields.map(({ label, before, after }) => [label, before, after])
      : [section.id],
  );

test.each<[string, unknown, unknown[]]>([
  ['nothing that is compared', { schedule: { channels: ['email'] }, name: 'x' }, []],
  ['a text instead of settings', 'text', []],
  ['the current mode', targeting({ mode: 'fixed' }), []],
  ['no mode', targeting({ mode: null }), []],
  ['another mode', targeting({ mode: 'profile' }), [['筛选方式', '固定条件筛选', '描述画像筛选']]],
  ['a requirement by its name', targeting({ contact_requirements: ['有决策人职位'] }), []],
  ['the same countries by name', targeting({ countries: ['美国', 'DE'] }), []],
  [
    'countries in another order',
    targeting({ countries: ['de', 'us'] }),
    [['国家/地区', ['us', 'de'], ['de', 'us']]],
  ],
  ['no country', targeting({ countries: [] }), [['国家/地区', ['us', 'de'], ['不限']]]],
  [
    'an empty profile',
    { prospect: { target_profile_description: '' } },
    [['触达池画像', '欧洲照明进口商', '—']],
  ],
  ['another signature', { email: { signature: '新签名' } }, ['content_template']],
])('a draft with %s changes %o', (_, patch, changes) => expect(fieldsOf(patch)).toEqual(changes));

test.each([
  ['profile', '筛选方式将改为「描述画像筛选」'],
  ['other', undefined],
])('the note for a switch to the mode %s is %s', (mode, note) => {
  const [section] = preview(targeting({ mode })).model.sections;
  expect(section?.kind === 'fields' && section.note).toBe(note);
});

const slotsOf = ({ patch }: KbApplyPayload) => patch as OutreachPromptSlots;

test('stores edits as codes and values, without placeholders', () => {
  const untouched = preview(targeting({ countries: [], mode: 'profile' })).payload;
  expect(slotsOf(untouched).prospect.targeting).toEqual({ countries: [], mode: 'profile' });
  const { payload } = preview(targeting({ countries: ['fr'] }), ({ fields }) => ({
    fields: { ...fields, [COUNTRIES_PATH]: ['法国', 'fr', 'BR', '不限'] },
    afterAgentName: ' 新名字 ',
  }));
  expect(slotsOf(payload).prospect.targeting.countries).toEqual(['fr', 'br']);
  expect(payload.name).toBe('新名字');
});

test('merges mails by index, keeps points where the draft has none, and drops unreviewed parts', () => {
  const own = current.email.email_designer.steps;
  const patch = {
    name: 'x',
    company: { company_name: 'x' },
    prospect: { target_products: ['x'] },
    email: {
      email_designer: {
        steps: [
          { id: 'a', title: '交期', tone: 'concise', content_points: [' '], notes: 'n' },
          { id: 'b', content_points: ['案例'] },
        ],
      },
    },
  };
  const { model, payload } = preview(patch, ({ afterSteps }) => ({
    afterSteps: afterSteps.map((step, index) => (index ? { ...step, tone: '亲切关怀' } : step)),
  }));
  const [section] = model.sections;
  expect(section).toMatchObject({
    stepsChanged: true,
    beforeSteps: { length: 3 },
    afterSteps: { length: 2 },
  });
  const { steps } = slotsOf(payload).email.email_designer;
  expect(steps).toMatchObject([
    { id: 'a', title: '交期', tone: 'concise', notes: 'n', content_points: own[0]?.content_points },
    { id: 'b', title: own[1]?.title, tone: 'caring', content_points: ['案例'] },
  ]);
  expect(Object.keys(payload.patch)).toEqual(['prospect', 'email']);
  expect(payload.patch.prospect).toEqual({});
  expect(slotsOf(payload).email.signature).toBe('旧签名');
  // The service's draft is not mutated.
  expect(patch.name).toBe('x');
});

test('a draft with only a new signature contains no mails', () => {
  const { edits, payload } = preview({ email: { signature: '新签名' } });
  expect(edits.fields[SIGNATURE_PATH]).toBe('新签名');
  expect(payload.patch).toEqual({ email: { signature: '新签名' } });
});

test('applies only values that the preview has shown as changed', () => {
  const patch = {
    schedule: { channels: ['email'], execution_mode: 'full_auto' },
    prospect: { sea_group_ids: [9], targeting: { countries: ['美国', 'DE'], company_types: ['批发商'] } },
    email: { signature: '旧签名', email_designer: { steps: [{ content_points: ['案例'] }] } },
  };
  const { model, payload } = preview(patch, ({ afterSteps }) => ({
    afterSteps: afterSteps.map((step) => ({ ...step, contentPoints: [] })),
  }));
  const part = pickShownChanges(payload.patch, model);
  expect(part).toMatchObject({
    schedule: { channels: ['email'] },
    prospect: { targeting: { company_types: ['批发商'] } },
    email: { email_designer: { steps: [{ content_points: [] }] } },
  });
  expect(JSON.stringify(part)).not.toMatch(/full_auto|sea_group|countries|签名/);
  // Points that the user has removed stay removed.
  expect(buildReviewedPatch(part, current).email?.email_designer?.steps?.[0]?.content_points).toEqual([]);
});
