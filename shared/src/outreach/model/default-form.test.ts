/*
 * Tests how stored prompt slots become a complete form and whether that form survives being saved
 * and read again. Most cases go through `saveAndRead`, which returns the form from the first
 * reading and the one from the second, so that a test can check the normalized values and also
 * that a second pass changes nothing. The last tests call the merge directly, because it must not
 * normalize what the user is still typing.
 */
import { expect, test } from 'vitest';
import type { OutreachAssistant } from './assistant';
import { agentToOutreachForm, mergeOutreachPromptSlots, prepareOutreachFormForPersist } from './default-form';
import type { StoredOutreachPromptSlots } from './form';

/**
 * Without an argument the property is left out entirely, which differs from an explicit null. The
 * cast lets tests pass incomplete or malformed slots.
 */
const assistant = (prompt_slots?: unknown): OutreachAssistant => ({
  id: 17,
  name: 'Luna',
  ...(prompt_slots === undefined ? {} : { prompt_slots: prompt_slots as StoredOutreachPromptSlots }),
});
/** Saves a form and reads it back. */
const saveAndRead = (slots?: unknown) => {
  const form = agentToOutreachForm(assistant(slots));
  // The clone makes sure that the second reading shares no lists with the first form.
  const { prompt_slots } = structuredClone(prepareOutreachFormForPersist(form));
  return { form, reloaded: agentToOutreachForm(assistant(prompt_slots)) };
};

test('reads the template lists of older assistants as a sequence in template mode', () => {
  const { form, reloaded } = saveAndRead({
    email: {
      first_email_templates: ['Subject: Hi\n\nOne', ' '],
      follow_up_email_templates: ['Two', 'Three', 'Four'],
    },
  });
  // No authoring mode is stored here, so "template" has to be derived from the old lists.
  const { authoring_mode, steps } = form.prompt_slots.email.email_designer;
  expect(authoring_mode).toBe('template');
  expect(steps.map(({ source_template }) => source_template)).toEqual([
    'Subject: Hi\n\nOne',
    'Two',
    'Three',
    'Four',
  ]);
  // The blank template is dropped before numbering: five stored texts give four mails, and "Four"
  // at index 3 gets number 4.
  expect(steps.map(({ id, goal, tone }) => [id, goal, tone])[3]).toEqual([
    'legacy-email-step-4',
    '跟进与补充信息',
    'friendly',
  ]);
  expect(reloaded.prompt_slots.email.email_designer).toEqual(form.prompt_slots.email.email_designer);
  // The old lists must be gone after saving, as the sequence now holds their texts.
  expect(reloaded.prompt_slots.email).not.toHaveProperty('first_email_templates');
});

test('adds missing fields; keeps emptied and unknown ones', () => {
  const { form, reloaded } = saveAndRead({
    email: {
      signature: null,
      email_designer: {
        steps: [
          { content_points: [' a ', 'a', ''], attachments: [{ name: 'x' }, { name: 'y', file_key: 'k' }] },
          { id: 'mine', tone: 'loud', title: '最后' },
        ],
      },
    },
    sender: null,
    schedule: { channels: [], workdays: [], pool_capacity: null, later: { a: 1 } },
  });
  const { email, sender, schedule } = form.prompt_slots;
  expect(email).toMatchObject({ signature: '', quote_previous: true });
  // Points are trimmed, deduplicated and stripped of blanks, so three become one. The attachment
  // without a `file_key` is dropped, yet the other keeps its stored position: mail 1, attachment
  // 2. The unknown tone "loud" falls back to "professional".
  expect(email.email_designer.steps).toMatchObject([
    {
      id: 'email-step-1',
      title: '第 1 封',
      content_points: ['a'],
      attachments: [{ id: 'attachment-1-2', kind: 'content', file_key: 'k' }],
    },
    { id: 'mine', title: '最后', tone: 'professional', constraints: [] },
  ]);
  expect(sender.sender_name).toBe('');
  // Null survives for the capacity but not for the signature or the sender, where it counts as
  // missing.
  expect(schedule).toMatchObject({ channels: [], workdays: [], pool_capacity: null, later: { a: 1 } });
  expect(reloaded).toEqual(form);
});

// An empty selection stays empty instead of getting the default channel, so validation can still
// ask for one.
test.each([
  [['linkedin'], ['email']],
  [['linkedin', 'email'], ['email']],
  [[], []],
])('replaces unreleased channels with email: %j becomes %j', (channels, normalized) =>
  expect(saveAndRead({ schedule: { channels } }).form.prompt_slots.schedule.channels).toEqual(normalized),
);

test('a default form survives saving; default lists are not shared', () => {
  const { form, reloaded } = saveAndRead();
  expect(reloaded).toEqual(form);
  // If the default points were one shared list, this push would make the next merge return five
  // instead of four.
  form.prompt_slots.email.email_designer.steps[0]?.content_points.push('x');
  expect(mergeOutreachPromptSlots({}).email.email_designer.steps[0]?.content_points).toHaveLength(4);
});

test('keeps half-typed input when adding defaults', () => {
  const { prompt_slots } = agentToOutreachForm(assistant());
  // Normalizing would trim the first text and remove the empty one, which would disturb a user in
  // the middle of typing.
  prompt_slots.email.email_designer.steps[0]?.content_points.push('half a ', '');
  expect(mergeOutreachPromptSlots(prompt_slots)).toEqual(prompt_slots);
});
