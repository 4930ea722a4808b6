import { expect, test, vi } from 'vitest';
import { contextMenuEntries, linkToCopy, type ContextMenuFacts } from './context-menu-entries';

vi.mock('electron', () => ({ shell: {} }));

const EDIT = ['撤销', '重做', '-', '剪切', '粘贴', '全选'];
const LINK = ['在浏览器中打开链接', '复制链接地址'];
const image = (srcURL: string) => ({ mediaType: 'image' as const, srcURL });

test.each<[string, Partial<ContextMenuFacts>, string[]]>([
  ['blank space', { selectionText: ' \n' }, []],
  ['selected text in a field', { selectionText: 'a', isEditable: true }, ['复制', '-', ...EDIT]],
  ['an empty field', { isEditable: true }, EDIT],
  ['a mail link in capitals', { linkURL: ' MAILTO:a@b.example' }, LINK],
  ['a script link', { linkURL: 'javascript:alert(1)' }, []],
  ['a picture made in the page', image('blob:app://client/1'), ['复制图片']],
  [
    'a linked picture given as data',
    { ...image('data:image/png;base64,AA'), linkURL: 'https://x.example' },
    [...LINK, '-', '复制图片', '图片另存为…'],
  ],
])('%s', (_what, hit, labels) => {
  const nothing = {
    selectionText: '',
    isEditable: false,
    linkURL: '',
    mediaType: 'none',
    srcURL: '',
  } as const;
  const editFlags = { canUndo: false, canPaste: true } as ContextMenuFacts['editFlags'];
  const entries = contextMenuEntries({ ...nothing, editFlags, ...hit });
  expect(entries.map((entry) => (entry === 'separator' ? '-' : entry.label))).toEqual(labels);
  if (hit.isEditable)
    expect(entries.slice(-6)).toMatchObject([{ enabled: false }, {}, 'separator', {}, { enabled: true }, {}]);
});

test.each([
  ['MAILTO:anna%2Boffers@x.example?subject=Hi', 'anna+offers@x.example'],
  ['mailto:100%@x.example', '100%@x.example'],
  ['https://x.example/a?b=1#c', 'https://x.example/a?b=1#c'],
])('copies the address of %s as %s', (link, copied) => expect(linkToCopy(link)).toBe(copied));
