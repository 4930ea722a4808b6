import { expect, it } from 'vitest';
import type { ProspectTag } from '../data/tag';
import { EMPTY_PROSPECT_ADVANCED_FILTER as EMPTY } from '../filter/model';
import { changeFilter, chooseTag, syncWithTags, NO_TAG_FILTER } from './tag-filter';

const TAGS = [
  { id: 1, name: '已寄样' },
  { id: 2, name: '德国', filter_criteria: { country_codes: ['DE'] } },
  { id: 3, name: '德国样品', filter_criteria: { country_codes: ['DE'], tag_ids: [8] } },
] as ProspectTag[];
const GERMAN = { ...EMPTY, countryCodes: ['de'] };
const [LABEL, SAVED] = [1, 2].map((id) => chooseTag({ tagId: null, filter: GERMAN }, id, TAGS)) as [
  typeof NO_TAG_FILTER,
  typeof NO_TAG_FILTER,
];

it.each([
  { when: 'a tag is selected', now: LABEL, is: { tagId: 1, filter: EMPTY } },
  { when: 'a saved filter is selected', now: SAVED, is: { tagId: 2, filter: GERMAN } },
  { when: 'the saved filter is selected again', now: chooseTag(SAVED, 2, TAGS), is: NO_TAG_FILTER },
  {
    when: 'the same conditions are confirmed',
    now: changeFilter(SAVED, { ...GERMAN }, TAGS),
    is: { tagId: 2, filter: GERMAN },
  },
  {
    when: 'the conditions of a saved filter change',
    now: changeFilter(SAVED, { ...GERMAN, priorities: ['high'] }, TAGS),
    is: { tagId: null, filter: { ...GERMAN, priorities: ['high'] } },
  },
  {
    when: 'conditions are added to a tag',
    now: changeFilter(LABEL, GERMAN, TAGS),
    is: { tagId: 1, filter: GERMAN },
  },
  {
    when: 'the selected filter is edited',
    now: syncWithTags({ tagId: 2, filter: EMPTY }, TAGS, []),
    is: { tagId: 2, filter: GERMAN },
  },
  {
    when: 'a tag and a group among the conditions are deleted',
    now: syncWithTags({ tagId: null, filter: { ...GERMAN, tagIds: [1, 8], seaGroupIds: [0, 9] } }, TAGS, [
      { id: 5 },
    ]),
    is: { tagId: null, filter: { ...GERMAN, tagIds: [1], seaGroupIds: [0] } },
  },
  {
    when: 'the only tag of a saved filter was deleted: it must not widen to other companies',
    now: syncWithTags(chooseTag(NO_TAG_FILTER, 3, TAGS), TAGS, []),
    is: { tagId: 3, filter: { ...GERMAN, tagIds: [8] } },
  },
])('tag and conditions when $when', ({ now, is }) => expect(now).toEqual(is));
