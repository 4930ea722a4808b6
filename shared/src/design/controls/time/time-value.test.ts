import { expect, it } from 'vitest';
import { formatTimeValue, parseTimeValue } from './time-value';

it.each([
  ['09:30', '09:30'],
  ['7:5', '07:05'],
  [' 8 ', '08:00'],
  ['25:70', '23:59'],
  ['-3:10', '00:10'],
  ['上午', '00:00'],
  ['', '00:00'],
  [undefined, '00:00'],
])('reads %s as %s', (value, time) => {
  const { hour, minute } = parseTimeValue(value);
  expect(formatTimeValue(hour, minute)).toBe(time);
});
