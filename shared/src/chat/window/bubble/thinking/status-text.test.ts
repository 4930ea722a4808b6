import { expect, test } from 'vitest';
import { readTimeline, type TimelineRow } from './status-text';

/** Notation: "*" current step, "~" its progress line, "::" detail, "#" markdown, "?" question. */
function draw(row: TimelineRow): string {
  if (row.kind === 'markdown') return `#${row.text}`;
  if (row.kind === 'question') return `?${row.displayIndex}`;
  const { title, currentProgress, detail, isActive } = row;
  return [isActive ? '*' : '', title, currentProgress && `~${currentProgress}`, detail && `::${detail}`].join(
    '',
  );
}

const STEP = '标题\n一\n二';
const DETAIL = `${STEP}\n::三\n\n四`;
test.each<[string, string, boolean, string[]]>([
  ['only the end mark', ' +++ ', false, []],
  ['steps, then text after the end mark', '甲\n---\n乙\n+++\n丙', true, ['甲', '乙']],
  ['an end mark before there is an answer', '甲\n+++\n乙', false, ['*甲~乙']],
  ['an end mark that arrives before the answer', '甲\n---\n用 C++\n++', false, ['甲', '*用 C++']],
  ['a question whose tag is arriving', '甲\n<inter', false, ['*甲']],
  ['the same, a moment later', '甲\n<interrupt index=0 /', false, ['*甲']],
  ['a block whose end is arriving', '<ContentMd>乙</Con', false, ['#乙']],
  ['"<" that starts no known tag', '甲 <br', false, ['*甲 <br']],
  ['doubled and outer separators', '---\n甲\n---\n --- \n乙\n---', false, ['甲', '*乙']],
  ['a current step', STEP, false, ['*标题~二']],
  ['the same, finished', STEP, true, ['标题']],
  ['a step with details', DETAIL, false, ['*标题::三\n四\n']],
  ['a step with only details', '::甲\n乙', false, ['*::甲\n乙\n']],
  ['a closed block in lower case', '甲\n<contentmd>\n# 乙\n</contentmd>', false, ['*甲', '## 乙']],
  ['a block that is still arriving', '甲<ContentMd>## 乙', false, ['*甲', '### 乙']],
  ['an opening tag in lower case', '甲<contentmd>乙', false, ['*甲<contentmd>乙']],
  [
    'a question inside a block',
    '<ContentMd>甲<INTERRUPT   index=0 />乙</ContentMd>丙',
    false,
    ['#甲', '?0', '#乙', '*丙'],
  ],
  ['a question between steps', '甲\n<interrupt index=1/>\n乙', false, ['甲', '?1', '*乙']],
])('%s', (_, status, hasAnswer, rows) => {
  expect(readTimeline(status, hasAnswer).map(draw)).toEqual(rows);
});
