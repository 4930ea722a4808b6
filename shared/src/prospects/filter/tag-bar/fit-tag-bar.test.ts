import { expect, it } from 'vitest';
import { fitTagBar, type TagBarWidths } from './fit-tag-bar';

const WIDTHS: TagBarWidths = { bar: 0, all: 96, system: [80, 80], custom: [90], more: 32, manage: 130 };

it.each<[string, Partial<TagBarWidths>, [system: number, custom: number]]>([
  ['its width is unknown', {}, [2, 1]],
  ['everything fits', { bar: 550 }, [2, 1]],
  ['one px is missing', { bar: 549 }, [2, 0]],
  ['only one fits beside the button', { bar: 490 }, [1, 0]],
  ['there is a part before the tags', { bar: 400, leading: 200 }, [0, 0]],
  ['only the bar is measured', { bar: 420, all: 0, system: [0, 0], custom: [0], more: 0, manage: 0 }, [1, 0]],
])('fits its tags when %s', (_, widths, [system, custom]) =>
  expect(fitTagBar({ ...WIDTHS, ...widths })).toEqual({ system, custom }),
);
