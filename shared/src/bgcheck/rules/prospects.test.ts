import { expect, it } from 'vitest';
import { countProspectBackgrounds } from './prospects';

it('counts a company that is being checked again as active', () => {
  const companies = [
    { background_check_in_progress: true, has_background_check: true },
    { background_check_in_progress: false, has_background_check: true },
    { background_check_in_progress: null },
    {},
  ];
  expect(countProspectBackgrounds(companies)).toEqual({ active: 1, checked: 1, unchecked: 2, all: 4 });
});
