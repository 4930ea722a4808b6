import { expect, it } from 'vitest';
import { neighbourOf, wayUp } from './neighbour';

const WINDOW = '<div id="root"><div><header><button>关闭窗口</button></header>';

it.each([
  ['the next control', '<main tabindex="-1"><p><i data-gone></i><button id="near"></button></p></main>'],
  [
    'one that is switched on',
    '<main tabindex="-1"><button id="near"></button><i data-gone></i><button disabled></button></main>',
  ],
  [
    'the page that is empty now',
    '<nav><button></button></nav><main id="near" tabindex="-1"><i data-gone></i></main>',
  ],
  [
    'no link that only the tab key reaches',
    '<button data-for-readers></button><nav><i data-gone></i></nav><main><button id="near"></button></main>',
  ],
  [
    'the page that took the place of another',
    '<i data-gone></i><div><button data-for-readers></button><main id="near" tabindex="-1"><button></button></main></div>',
  ],
  ['never a button of the window', '<section><i data-gone></i></section>'],
])('what vanishes hands the focus to %s', (_, page) => {
  document.body.innerHTML = `${WINDOW}<div>${page}</div></div></div>`;
  const gone = document.querySelector('[data-gone]')!;
  const way = wayUp(gone);
  gone.remove();
  expect(neighbourOf(way) ?? null).toBe(document.querySelector('#near'));
});
