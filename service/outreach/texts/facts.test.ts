import { expect, test } from 'vitest';
import { withoutRepeated } from './facts';

test.each([
  [
    'We have supplied supermarkets in Germany and the Netherlands.',
    'We have supplied supermarkets in Germany.',
  ],
  ['We hold CE and RoHS certification.', 'Our pans comply with CE.'],
  ['They are microwave-safe and dishwasher-safe.', 'Our pans are dishwasher-safe.'],
])('"%s" also says "%s", whichever comes first', (full, short) => {
  expect(withoutRepeated([short, full], 'pans')).toEqual([full]);
  expect(withoutRepeated([full, short], 'pans')).toEqual([full]);
});

test.each([
  ['They have a soft handle.', 'Our pans are soft.'],
  ['We hold CE certification.', 'We can provide test reports.'],
  ['Our lead time is 25 days.', 'Our lead time is 30 days.'],
])('"%s" does not say "%s"', (one, other) =>
  expect(withoutRepeated([one, other], 'pans')).toEqual([one, other]),
);
