import { expect, it } from 'vitest';
import { findNeighbour, recordPosition } from './neighbour';

const WINDOW = '<div id="root"><div><header><button>关闭窗口</button></header>';

it.each([
  ['the next control', '<main tabindex="-1"><p><i data-gone></i><button id="near"></button></p></main>'],
  [
    'an enabled control',
    '<main tabindex="-1"><button id="near"></button><i data-gone></i><button disabled></button></main>',
  ],
  [
    'the page if it is now empty',
    '<nav><button></button></nav><main id="near" tabindex="-1"><i data-gone></i></main>',
  ],
  [
    'no skip link',
    '<button data-for-readers></button><nav><i data-gone></i></nav><main><button id="near"></button></main>',
  ],
  [
    'no outline',
    '<main><i data-gone></i><nav data-tab-only><button></button></nav><button id="near"></button></main>',
  ],
  [
    'the page that replaced the previous one',
    '<i data-gone></i><div><button data-for-readers></button><main id="near" tabindex="-1"><button></button></main></div>',
  ],
  ['no button of the title bar', '<section><i data-gone></i></section>'],
])('the neighbour of a removed element is %s', (_, page) => {
  document.body.innerHTML = `${WINDOW}<div>${page}</div></div></div>`;
  const gone = document.querySelector('[data-gone]')!;
  const position = recordPosition(gone);
  gone.remove();
  expect(findNeighbour(position) ?? null).toBe(document.querySelector('#near'));
});
