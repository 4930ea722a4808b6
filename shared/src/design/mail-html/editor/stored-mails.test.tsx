import { GapCursor } from '@tiptap/pm/gapcursor';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { SIGNATURE_EDITOR_PROPS } from '../signature/signature-editor-props';
import { GREY, loadEditor, openEditor, paste, PICTURE, positionOf, press } from './testing/open-editor';

beforeAll(loadEditor);

const prices = (price = '5.20') =>
  `<table style="mso-table-lspace:0pt" border="1"><colgroup><col width="80"></colgroup><tbody><tr><th>MOQ</th><th>Price</th></tr><tr><td><p>100</p></td><td bgcolor="#eeffee">${price}</td></tr><tr><td height="9" colspan="2"></td></tr><tr><td>500</td></tr></tbody></table>`;

test('a table can be edited, keeps rows of different length, and can be deleted and restored', async () => {
  const { surface, editor, onChange } = await openEditor(`${prices()}<p>Bye</p>`);
  const place = (text: string) => {
    let found = -1;
    editor.state.doc.descendants((node, at) => {
      if (node.text === text) found = at;
    });
    return found;
  };
  const at = place('5.20');
  act(() => editor.view.dispatch(editor.state.tr.insertText('6.80', at, at + 4)));
  expect(onChange).toHaveBeenLastCalledWith(`${prices('6.80')}<p>Bye</p>`);
  // By default, the engine adds a row on Tab in the last cell.
  act(() => void editor.commands.setTextSelection(place('500')));
  fireEvent.keyDown(surface, { key: 'Tab' });
  press('撤销');
  expect(onChange).toHaveBeenLastCalledWith(`${prices()}<p>Bye</p>`);

  act(() => void editor.commands.setNodeSelection(0));
  const copied = editor.view.serializeForClipboard(editor.state.selection.content());
  act(() => void editor.commands.setTextSelection(place('500')));
  press('删除表格');
  expect(onChange).toHaveBeenLastCalledWith('<p>Bye</p>');
  act(() => void editor.commands.focus('end'));
  paste(surface, copied.dom.innerHTML);
  expect(onChange.mock.lastCall?.[0]).toMatch(/^<p>Bye<\/p><table [^>]*>.*5\.20.*<\/table>$/);
  press('撤销');
  press('撤销');
  expect(onChange).toHaveBeenLastCalledWith(`${prices()}<p>Bye</p>`);
});

test('empty lines at the end of paragraphs and list items are preserved when stored and loaded', async () => {
  const { editor, onChange, setValue } = await openEditor('<p>Dear Ann,<br></p><p>Hi</p>');
  act(() => void editor.commands.insertContentAt(1, 'X'));
  expect(onChange).toHaveBeenLastCalledWith('<p>XDear Ann,</p><p>Hi</p>');
  act(() => void editor.chain().setTextSelection(11).setHardBreak().run());
  expect(onChange).toHaveBeenLastCalledWith('<p>XDear Ann,<br><br></p><p>Hi</p>');
  const list =
    '<ol><li>one<br><br><ul><li>red</li></ul></li><li><br><ul><li>blue</li></ul></li><li>two</li></ol>';
  await setValue(`${list}<p>Lin<br><br></p>`);
  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 2, 'X'));
  expect(onChange).toHaveBeenLastCalledWith(`${list}<p>LinX<br><br></p>`);
});

test('a mail keeps its formatting, and new text is formatted like the text above', async () => {
  const rest = `<center ${GREY}>See <b style="color:#cc0000">new</b></center><ul ${GREY}><li>a</li></ul>`;
  const { surface, editor, onChange } = await openEditor(`<p ${GREY}>Hi</p>${rest}<p>Lin</p>`);
  act(() => void editor.commands.insertContentAt(3, '!'));
  const written = `<div ${GREY} align="center">See <span style="color:#cc0000"><strong>new</strong></span></div><ul ${GREY}><li>a</li></ul><p>Lin</p>`;
  expect(onChange).toHaveBeenLastCalledWith(`<p ${GREY}>Hi!</p>${written}`);
  act(() => void editor.commands.setTextSelection(4));
  paste(surface, '<p>?</p><p style="color:#00ff00"><span style="color:red">web</span></p>');
  expect(onChange).toHaveBeenLastCalledWith(`<p ${GREY}>Hi!?</p><p ${GREY}>web</p>${written}`);
  // Outlook formats the text instead of the paragraph.
  act(() => void editor.commands.setContent(`<p><span ${GREY}>Hi</span></p>`));
  act(() => void editor.commands.setTextSelection(3));
  paste(surface, '<p>?</p><p>web</p>');
  expect(onChange).toHaveBeenLastCalledWith(`<p><span ${GREY}>Hi?</span></p><p><span ${GREY}>web</span></p>`);
});

const tableOf = (texts: readonly string[]) => {
  const [first, second, third, fourth] = texts.map((text) => `<td>${text}</td>`);
  return `<table><tbody><tr>${first}${second}</tr><tr>${third}${fourth}</tr></tbody></table>`;
};

test.each([
  ['Delete', 'Offer', 'A1', '<p>Of</p>TABLE', ['', '', '1', '5']],
  ['x', 'Offer', 'Item', '<p>Of</p>TABLE', ['tem', 'Price', 'A1', '5']],
  ['cut', 'Price', 'Bye', 'TABLE<p>ye</p>', ['Item', 'Pr', '', '']],
])('%s from "%s" to "%s" does not move the cells of a table', async (key, start, end, html, cells) => {
  const before = `<p>Offer</p>${tableOf(['Item', 'Price', 'A1', '5'])}<p>Bye</p>`;
  const { surface, editor, onChange } = await openEditor(before);
  const [from, to] = [positionOf(editor, start, 2), positionOf(editor, end, 1)];
  act(() => void editor.commands.setTextSelection({ from, to }));
  if (key === 'cut') fireEvent.cut(surface, { clipboardData: { setData: vi.fn(), clearData: vi.fn() } });
  else fireEvent.keyDown(surface, { key });
  const [written] = onChange.mock.lastCall ?? [];
  expect(written).toContain(html.replace('TABLE', tableOf(cells)));
  press('撤销');
  expect(onChange).toHaveBeenLastCalledWith(before);
});

const button =
  '<table><tbody><tr><td bgcolor="#0000ff"><a href="https://a.io" style="color:#fff;padding:9px;display:inline-block">Buy</a></td></tr></tbody></table>';

const linkAround = (text: string) =>
  `<a href="https://a.io" style="padding:9px;display:inline-block">${text}</a>`;

test('buttons with indented text keep the space between them', async () => {
  const indented = ['Buy', '<b> More </b>'].map((text) => `\n  ${linkAround(`\n    ${text}\n  `)}`).join('');
  const { editor, onChange } = await openEditor(`<p>${indented}\n</p><p>Yours</p>`);
  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!'));
  const [written] = onChange.mock.lastCall ?? [];
  expect(written.replaceAll(' rel="noopener noreferrer nofollow"', '')).toBe(
    `<p>${linkAround('Buy')} ${linkAround('<strong>More</strong>')}</p><p>Yours!</p>`,
  );
});

test.each([
  ['the colours of a button', `${button}<p>Bye</p>`],
  [
    'a light background and its padding',
    '<div style="background:#fafafa;padding:20px"><p style="margin:0">Hi</p></div>',
  ],
  ['lines of Gmail', '<div>Hi</div><div><br></div><div style="color:#222">Lin</div>'],
  ['a hidden preview text', '<div style="display:none;max-height:0">50% off</div><p>Hi</p>'],
  ['a spacer cell', '<table><tbody><tr><td style="font-size:0" height="9"></td></tr></tbody></table>'],
  ['a line drawn by an empty box', '<div style="border-top:1px solid #ccc"></div><p>Hi</p>'],
  [
    'text beside a table in a cell',
    '<table><tbody><tr><td>a<table><tbody><tr><td>b</td></tr></tbody></table>c</td></tr></tbody></table>',
  ],
  [
    'pictures within a text',
    '<p>See <img style="vertical-align:middle" width="20" height="20" src="https://a.io/1.png"> here</p>',
  ],
  [
    'a centred picture',
    '<p style="text-align:center;"><img src="https://a.io/1.png" alt="" style="max-width: 100%; height: auto;"></p>',
  ],
  ['distances between list items', '<ul><li><p style="margin:1em 0">a</p></li></ul>'],
  ['styles for Outlook', '<p style="mso-line-height-rule:exactly;line-height:20px">Hi</p>'],
  ['small headings', '<h4 style="margin:0">Hi</h4>'],
  [
    'neighbouring buttons with the same address',
    `<p>${'<a href="https://a.io" style="padding:9px">Buy</a>'.repeat(2)}</p>`,
  ],
  [
    'bold text within light text',
    '<p style="font-weight:300">a <strong style="font-weight:bold">b</strong> <strong>c</strong></p>',
  ],
])('editing other text of a mail preserves %s', async (_, html) => {
  const { editor, onChange } = await openEditor(`${html}<p>Yours</p>`);
  expect(screen.getByRole('button', { name: '撤销' })).toHaveProperty('disabled', true);
  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!'));
  const [written] = onChange.mock.lastCall ?? [];
  expect(written.replaceAll(' rel="noopener noreferrer nofollow"', '')).toBe(`${html}<p>Yours!</p>`);
});

test.each([
  [
    'the styles of its page',
    '<!doctype html><html><head><style>p{margin:0;color:red}.x{color:blue}.pre{display:none!important}@media print{p{color:green}}</style></head><body style="margin:0;font-family:Georgia" bgcolor="#eee"><div class="pre" style="display:block">50% off</div><p class="x" style="font-size:9px">Hi</p><p>Lin</p></body></html>',
    '<div style="background-color:#eee;font-family:Georgia"><div style="display:none !important">50% off</div><p style="margin:0px;color:blue;font-size:9px">Hi</p><p style="margin:0px;color:red">Lin!</p></div>',
  ],
  [
    'a button that Outlook showed in another form, which is lost',
    '<p><!--[if mso]><v:rect>Buy</v:rect><![endif]--><a href="https://a.io" style="padding:9px;mso-hide:all">Buy</a> Lin</p>',
    '<p><a href="https://a.io" style="padding:9px">Buy</a> Lin!</p>',
  ],
  [
    'text hidden by an attribute',
    '<div hidden>50% off</div><p>Lin<span hidden>Wang</span></p>',
    '<div style="display:none">50% off</div><p>Lin!<span style="display:none">Wang</span></p>',
  ],
  [
    'the colours of blocks within a link',
    '<a href="https://a.io" style="color:blue;padding:9px"><div>Sale</div><div style="color:red">now</div></a><p>Lin</p>',
    '<div><a href="https://a.io" style="color:blue">Sale</a></div><div style="color:red"><a href="https://a.io" style="color:red">now</a></div><p>Lin!</p>',
  ],
])('an edited mail keeps %s', async (_, html, expected) => {
  const { editor, onChange } = await openEditor(html);
  editor.state.doc.descendants((node, at) => {
    if (node.text?.endsWith('Lin')) act(() => void editor.commands.insertContentAt(at + node.nodeSize, '!'));
  });
  const [written] = onChange.mock.lastCall ?? [];
  expect(written.replaceAll(' rel="noopener noreferrer nofollow"', '')).toBe(expected);
});

test('text added at the end of a mail has the font of its page', async () => {
  const { editor, onChange } = await openEditor(
    '<body style="font-family:Georgia"><p>Hi</p><p>Lin</p></body>',
  );
  act(() => void editor.chain().focus('end').splitBlock().insertContent('PS').run());
  act(() => editor.view.dispatch(editor.state.tr.setSelection(new GapCursor(editor.state.doc.resolve(0)))));
  act(() => void editor.commands.insertContent('X'));
  expect(onChange).toHaveBeenLastCalledWith(
    '<div style="font-family:Georgia"><p>XHi</p><p>Lin</p><p>PS</p></div>',
  );
});

test('text made bold or a list looks the same to the recipient', async () => {
  const { editor, onChange } = await openEditor(`<p style="color:red;font-weight:300">Hi</p>`);
  act(() => void editor.commands.selectAll());
  press('加粗');
  press('无序列表');
  expect(onChange).toHaveBeenLastCalledWith(
    '<ul><li><div style="color:red;font-weight:300"><strong style="font-weight:bold">Hi</strong></div></li></ul>',
  );
  press('加粗');
  expect(onChange.mock.lastCall?.[0]).not.toContain('strong');
});

test('parsing the editor DOM, as after a composition, preserves formatting and links', async () => {
  const { surface, editor } = await openEditor(
    `<p style="mso-x:1;color:#333"><a href="https://a.io" style="font-weight:600;padding:9px">Buy</a><span style="color:red">!</span></p>${button}<div style="padding:9px"><p>Hi</p></div><p>Lin</p>`,
  );
  const read = editor.view.someProp('domParser')?.parse(surface);
  expect(read?.toJSON()).toEqual(editor.getJSON());
});

test('a new line below a heading in a cell is formatted like its text, and joining lines does not split a quote', async () => {
  const { surface, editor, onChange } = await openEditor(
    '<table><tbody><tr><td><h4 style="font-size:24px">Sale</h4><p style="font-size:14px">Hi</p></td></tr></tbody></table><blockquote><p>ab</p><p>cd</p></blockquote>',
  );
  act(() => void editor.commands.setTextSelection(8));
  fireEvent.keyDown(surface, { key: 'Enter' });
  act(() => editor.view.dispatch(editor.state.tr.insertText('New')));
  expect(onChange.mock.lastCall?.[0]).toContain('Sale</h4><div style="font-size:14px">New</div><p');
  let second = 0;
  editor.state.doc.descendants((node, at) => {
    if (node.text === 'cd') second = at;
  });
  act(() => void editor.commands.setTextSelection(second));
  fireEvent.keyDown(surface, { key: 'Backspace' });
  expect(onChange.mock.lastCall?.[0]).toContain('<blockquote><p>abcd</p></blockquote>');
});

test('deleting an item does not split the list', async () => {
  const { surface, editor, onChange } = await openEditor('<ol><li>a</li><li>b</li><li>c</li></ol>');
  act(() => void editor.chain().deleteRange({ from: 8, to: 9 }).setTextSelection(8).run());
  fireEvent.keyDown(surface, { key: 'Backspace' });
  fireEvent.keyDown(surface, { key: 'Backspace' });
  expect(onChange).toHaveBeenLastCalledWith('<ol><li>a</li><li>c</li></ol>');
});

test('Delete at the end of a list does not move the row below into its cell', async () => {
  const { surface, editor, onChange } = await openEditor(
    '<table><tbody><tr><td><ul><li>a</li></ul></td></tr><tr><td>b</td></tr></tbody></table>',
  );
  act(() => void editor.commands.setTextSelection(positionOf(editor, 'a', 1)));
  fireEvent.keyDown(surface, { key: 'Delete' });
  expect(onChange).not.toHaveBeenCalled();
});

test('merged styles preserve relative font sizes', async () => {
  const { editor, onChange } = await openEditor(
    '<p><span style="font-size:12pt">46<sup>th</sup><span style="font-size:150%">!</span></span></p>',
  );
  act(() => void editor.commands.insertContentAt(1, 'x'));
  const sizes = [...(onChange.mock.lastCall?.[0].matchAll(/font-size:([^;"]+)/g) ?? [])].map(
    ([, size]) => size,
  );
  expect(sizes).toEqual(['12pt', '10pt', '18pt']);
});

test('replacing the text of a button preserves its link and formatting', async () => {
  const { editor, onChange } = await openEditor(button);
  const { view } = editor;
  const type = (text: string) => {
    const { from, to } = view.state.selection;
    const insert = () => view.state.tr.insertText(text, from, to);
    if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, text, insert)))
      view.dispatch(insert());
  };
  // A triple click selects only the line, as a cell may contain the whole mail.
  act(() => void view.someProp('handleTripleClick', (handle) => handle(view, 5, new MouseEvent('click'))));
  act(() => type('S'));
  act(() => type('ale'));
  expect(onChange).toHaveBeenLastCalledWith(expect.stringMatching(/<a [^>]*padding:9px[^>]*>Sale<\/a>/));
  act(() => void editor.commands.deleteRange({ from: 4, to: 8 }));
  act(() => type('New'));
  expect(onChange).toHaveBeenLastCalledWith(expect.stringMatching(/<a [^>]*padding:9px[^>]*>New<\/a>/));
});

test('typing with a selected inline image inserts the text behind it', async () => {
  const { surface, editor, onChange } = await openEditor(`<p>See ${PICTURE} here</p>`);
  act(() => void editor.commands.setNodeSelection(5));
  fireEvent.keyDown(surface, { key: '!' });
  act(() => editor.view.dispatch(editor.state.tr.insertText('!')));
  expect(onChange).toHaveBeenLastCalledWith(`<p>See ${PICTURE}! here</p>`);
});

test('links and formatting around blocks are moved to their text and merged', async () => {
  const { editor, onChange } = await openEditor(
    '<font color="red"><a href="https://a.io"><h2>Sale</h2></a><b>New <span style="font-weight:400">lamps</span></b></font><p>!</p>',
  );
  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!'));
  expect(onChange.mock.lastCall?.[0].replaceAll(' rel="noopener noreferrer nofollow"', '')).toBe(
    '<div style="color:red"><h2><a href="https://a.io">Sale</a></h2><strong>New </strong><span style="font-weight:400">lamps</span></div><p>!!</p>',
  );
});

test.each([
  ['before', 'ArrowLeft', 'a', '<p>Hi</p>TABLETABLE<p>Bye</p>'],
  ['between', 'ArrowRight', 'b', 'TABLE<p>Hi</p>TABLE<p>Bye</p>'],
])('text can be typed %s tables', async (_, key, cell, html) => {
  const table = '<table><tbody><tr><td>a</td><td>b</td></tr></tbody></table>';
  const { surface, editor, onChange } = await openEditor(`${table}${table}<p>Bye</p>`);
  act(() => void editor.commands.setTextSelection(cell === 'a' ? 4 : 10));
  fireEvent.keyDown(surface, { key });
  act(() => editor.view.dispatch(editor.state.tr.insertText('Hi')));
  expect(onChange).toHaveBeenLastCalledWith(html.replaceAll('TABLE', table));
});

test('in the text beside a logo, images are inserted below the block, and clearing formats keeps the text', async () => {
  const text = { type: 'text', text: 'Lin', marks: [{ type: 'bold' }] };
  const layout = { type: 'signatureLayout', content: [{ type: 'paragraph', content: [text] }] };
  const stored = SIGNATURE_EDITOR_PROPS.contentConverter.fromDoc({ type: 'doc', content: [layout] }).html;
  const { editor } = await openEditor(stored, {
    ...SIGNATURE_EDITOR_PROPS,
    onPickImage: async () => 'https://a.io/1.png',
  });
  const blocks = () => editor.getJSON().content.map(({ type }) => type);
  press('插入「logo 左 + 文字右」');
  expect(blocks().slice(0, 2)).toEqual(['signatureLayout', 'signatureLayout']);
  press('撤销');
  press('插入图片');
  await waitFor(() => expect(blocks().slice(0, 2)).toEqual(['signatureLayout', 'image']));
  act(() => void editor.commands.setTextSelection({ from: 2, to: 5 }));
  press('清除格式');
  expect(editor.state.doc.firstChild?.firstChild?.toJSON()).toMatchObject({
    content: [{ type: 'text', text: 'Lin' }],
  });
  expect(editor.state.doc.firstChild?.firstChild?.firstChild?.marks).toEqual([]);
});
