import type { Editor } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { SIGNATURE_EDITOR_PROPS } from '../signature/signature-editor-props';
import type { RichTextEditorProps, WriteStored } from './editor-props';
import { RichTextEditor } from './RichTextEditor';

beforeAll(async () => {
  await import('./RichTextEditorSurface');
  // The engine measures text, which jsdom does not support.
  Range.prototype.getClientRects = () => [] as unknown as DOMRectList;
  Range.prototype.getBoundingClientRect = () => new DOMRect();
  document.elementFromPoint = () => null;
});

async function open(value: string, props: Partial<RichTextEditorProps> = {}) {
  const onChange = vi.fn();
  const onWarning = vi.fn();
  const parent: { setValue?: (next: string) => void } = {};
  function Parent() {
    const [stored, setStored] = useState(value);
    parent.setValue = setStored;
    const change: WriteStored = (next, changed) => {
      onChange(...(changed ? [next, changed] : [next]));
      setStored(next);
    };
    return <RichTextEditor value={stored} onChange={change} onWarning={onWarning} {...props} />;
  }
  render(<Parent />);
  const surface = await screen.findByRole('textbox');
  const { editor } = surface as unknown as { editor: Editor };
  return {
    surface,
    editor,
    onChange,
    onWarning,
    setValue: (next: string) => act(async () => parent.setValue?.(next)),
  };
}

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const toolbar = () =>
  within(screen.getByRole('toolbar', { name: '富文本工具栏' }))
    .getAllByRole('button')
    .map((button) => button.getAttribute('aria-label'));
async function submitLink(typed: string, button = '确定') {
  fireEvent.change(await screen.findByLabelText('链接地址'), { target: { value: typed } });
  press(button);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
}

test('formats the text and reports the stored HTML', async () => {
  const { editor, onChange } = await open('<p>Hello world</p>');
  expect(toolbar()).not.toContain('插入图片');
  act(() => void editor.commands.setTextSelection({ from: 1, to: 6 }));
  press('加粗');
  expect(onChange).toHaveBeenLastCalledWith('<p><strong>Hello</strong> world</p>');
  expect(screen.getByRole('button', { name: '加粗', pressed: true })).toBeTruthy();
  press('二级标题');
  press('清除格式');
  expect(onChange).toHaveBeenLastCalledWith('<p>Hello world</p>');
  press('无序列表');
  expect(onChange).toHaveBeenLastCalledWith('<ul><li>Hello world</li></ul>');
});

test('keeps a line that looks like the start of a list when Enter ends it', async () => {
  const { surface, editor, onChange } = await open('<p>500.</p>');
  act(() => void editor.commands.setTextSelection(5));
  fireEvent.keyDown(surface, { key: 'Enter' });
  act(() => void editor.commands.insertContent('x'));
  expect(onChange).toHaveBeenLastCalledWith('<p>500.</p><p>x</p>');
});

test.each([
  [3, 3, '<ul><li>ab</li></ul><p>cd<br>ef</p>'],
  [4, 4, '<p>ab</p><ul><li>cd</li></ul><p>ef</p>'],
  [6, 6, '<p>ab</p><ul><li>cd</li></ul><p>ef</p>'],
  [5, 8, '<p>ab</p><ul><li>cd</li><li>ef</li></ul>'],
  [1, 9, '<ul><li>ab</li><li>cd</li><li>ef</li></ul>'],
])('converts only the selected lines to a list: %i to %i', async (from, to, html) => {
  const { editor, onChange } = await open('<p>ab<br>cd<br>ef</p>');
  act(() => void editor.commands.setTextSelection({ from, to }));
  press('无序列表');
  expect(onChange).toHaveBeenLastCalledWith(html);
  press('撤销');
  expect(onChange).toHaveBeenLastCalledWith('<p>ab<br>cd<br>ef</p>');
});

test.each([
  ['text/plain', 'red\r\nblue\r\n\r\ngreen\r\n'],
  ['text/html', '<div>red</div><div>blue</div><div><br></div><div>green</div>'],
])('each line pasted into a list as %s becomes an item', async (type, content) => {
  const { surface, editor, onChange } = await open('<ul><li>5W: </li><li>Z</li></ul>');
  act(() => void editor.commands.setTextSelection(6));
  const getData = (asked: string) => (asked === type ? content : '');
  fireEvent.paste(surface, { clipboardData: { files: [], types: [type], getData } });
  expect(onChange).toHaveBeenLastCalledWith('<ul><li>5W:red</li><li>blue</li><li>green</li><li>Z</li></ul>');
});

test('a mail stored as plain text keeps its lines and addresses', async () => {
  const { editor, onChange } = await open('Hi,\r\n\r\nJohn <john@acme.com>\nwrote');
  act(() => void editor.commands.insertContentAt(1, '>'));
  expect(onChange.mock.calls).toEqual([['<p>&gt;Hi,</p><p>John &lt;john@acme.com&gt;<br>wrote</p>']]);
});

test.each(['60 * 40 *', 'LED __A__', 'a ~~b~~', 'a `b`', '> ', '# '])(
  'typed, "%s" stays text',
  async (text) => {
    const { editor, onChange } = await open('');
    act(() => void editor.commands.insertContent({ type: 'text', text }, { applyInputRules: true }));
    await act(async () => new Promise((done) => setTimeout(done)));
    expect(editor.getText()).toBe(text);
    expect(onChange).toHaveBeenCalledTimes(1);
  },
);

test('an image at the start of a paragraph leaves no empty line above', async () => {
  const { editor, onChange } = await open(
    '<p>a</p><p><a href="https://a.cn"><img src="https://a.cn/1.png"></a></p>',
  );
  act(() => void editor.commands.insertContentAt(1, 'b'));
  expect(onChange).toHaveBeenLastCalledWith(expect.stringMatching(/^<p>ba<\/p><p><a href="https:\/\/a\.cn"/));
});

test('Arabic text is stored with its direction', async () => {
  const { editor, onChange } = await open(
    '<div dir="rtl"><p>مرحبا</p><ul><li>LED</li></ul></div><p dir="ltr">Lin</p>',
  );
  act(() => void editor.chain().setTextSelection(6).splitBlock().run());
  expect(onChange).toHaveBeenLastCalledWith(
    '<p dir="rtl">مرحبا</p><p dir="rtl"><br></p><ul dir="rtl"><li>LED</li></ul><p>Lin</p>',
  );
  act(
    () =>
      void editor.commands.setContent('<p>2 <b>عينات</b> LED</p><p>3</p><ol><li>مرحبا</li></ol><p>A ب</p>'),
  );
  expect(onChange).toHaveBeenLastCalledWith(
    '<p dir="rtl">2 <strong>عينات</strong> LED</p><p>3</p><ol dir="rtl"><li>مرحبا</li></ol><p>A ب</p>',
  );
});

test.each([{ readOnly: true }, { disabled: true }])('cannot be edited with %j', async (props) => {
  const { surface } = await open('<img src="https://a.io/a.png">', {
    ...props,
    onPickImage: async () => 'x',
  });
  expect(surface.getAttribute('contenteditable')).toBe('false');
  expect(screen.queryAllByRole('button')).toEqual([]);
});

test('undo brings back a typed text over which the client has written another one', async () => {
  document.body.dataset['undoFills'] = '';
  const { editor, onChange, setValue } = await open('<p>Regards</p>');
  act(() => void editor.commands.insertContent('typed '));
  await setValue('<p>generated</p>');
  expect(editor.getText()).toBe('generated');
  act(() => void editor.commands.undo());
  delete document.body.dataset['undoFills'];
  expect(editor.getText()).toBe('typed Regards');
  expect(onChange).toHaveBeenLastCalledWith('<p>typed Regards</p>');
});

test('a new value replaces the text without onChange, and undo does not restore the previous mail', async () => {
  const { surface, editor, onChange, setValue } = await open('<p>one</p>');
  act(() => void editor.commands.insertContent('!'));
  onChange.mockClear();
  await setValue('<p>two<script>x</script></p>');
  expect(surface.textContent).toBe('two');
  expect(screen.getByRole('button', { name: '撤销' })).toHaveProperty('disabled', true);
  expect(onChange).not.toHaveBeenCalled();
});

test('composed text is reported when the composition ends, before the next press', async () => {
  const { surface, editor, onChange } = await open('');
  fireEvent.compositionStart(surface);
  act(() => void editor.commands.insertContent('ni'));
  expect(onChange).not.toHaveBeenCalled();
  act(() => void editor.commands.setContent('<p>你</p>'));
  fireEvent.compositionEnd(surface);
  await act(async () => undefined);
  expect(onChange.mock.calls).toEqual([['<p>你</p>']]);
  expect(surface.textContent).toBe('你');
});

const LIST_MAIL = '<p>Dear</p><ul><li>one</li><li>two</li></ul>';
const TABLE_MAIL = '<table><tbody><tr><td>one</td></tr></tbody></table><p>Lin</p>';
test.each([
  ['an input method', 'part of a list', LIST_MAIL, '<p></p><ul><li><p>two</p></li></ul>'],
  ['an input method', 'a whole mail', TABLE_MAIL, '<p></p>'],
  ['Enter', 'part of a list', LIST_MAIL, '<p></p><p></p><ul><li><p>two</p></li></ul>'],
  ['Enter', 'a whole mail', TABLE_MAIL, '<p></p><p></p>'],
])('%s replaces %s like a typed letter', async (key, selected, html, expected) => {
  const { surface, editor } = await open(html);
  act(() => {
    if (selected === 'a whole mail') editor.commands.selectAll();
    else editor.commands.setTextSelection({ from: 1, to: 12 });
  });
  if (key === 'Enter') fireEvent.keyDown(surface, { key });
  else fireEvent.compositionStart(surface);
  expect(editor.getHTML().replaceAll(' data-new=""', '')).toBe(expected);
  expect(editor.state.selection.from).toBe(key === 'Enter' ? 3 : 1);
});

test.each([
  ['www.acme.com', 'https://www.acme.com'],
  ['j@acme.com', 'mailto:j@acme.com'],
  ['+86 574 8888', 'tel:+865748888'],
  ['  JavaScript:alert(1)', null],
  ['', null],
])('a link typed as %j leads to %s', async (typed, href) => {
  const { editor, surface } = await open('<p><a href="https://old.io">our site</a></p>');
  act(() => void editor.commands.setTextSelection(3));
  press('链接');
  expect(await screen.findByDisplayValue('https://old.io')).toBeTruthy();
  await submitLink('x', '取消');
  expect(surface.querySelector('a')?.getAttribute('href')).toBe('https://old.io');
  press('链接');
  await submitLink(typed);
  expect(surface.querySelector('a')?.getAttribute('href') ?? null).toBe(href);
  expect(surface.textContent).toBe('our site');
});

test('images: width, link and maximum number', async () => {
  const onPickImage = vi.fn(async () => 'https://a.io/b.png');
  const { editor, onWarning } = await open(
    '<p>x</p><a href="https://a.io"><img src="https://a.io/a.png"></a>',
    {
      onPickImage,
      imageOptions: { maxWidth: 240, maxCount: 2 },
    },
  );
  const attrs = () => editor.getJSON().content.find((node) => node.type === 'image')?.attrs;
  press('320px');
  expect(attrs()).toMatchObject({ width: 240, href: 'https://a.io' });
  press('改链接');
  await submitLink('x', '取消');
  expect(attrs()).toMatchObject({ href: 'https://a.io' });
  press('改链接');
  await submitLink('');
  await waitFor(() => expect(attrs()).toMatchObject({ href: '' }));
  act(() => void editor.commands.setNodeSelection(3));
  press('链接');
  await submitLink('b.io');
  await waitFor(() => expect(attrs()).toMatchObject({ href: 'https://b.io' }));
  press('插入图片');
  await waitFor(() => expect(screen.getAllByRole('button', { name: '删除' })).toHaveLength(2));
  press('插入图片');
  press('插入图片');
  expect(onWarning.mock.calls).toEqual([['最多 2 张图片'], ['最多 2 张图片']]);
  expect(onPickImage).toHaveBeenCalledTimes(1);
});

test('inserts an image below a selected one instead of replacing it', async () => {
  const onPickImage = vi.fn(async () => `https://a.io/${onPickImage.mock.calls.length}.png`);
  const { editor } = await open('<p>x</p>', { onPickImage });
  const sources = () =>
    editor.getJSON().content.flatMap((node) => (node.type === 'image' ? [node.attrs?.['src']] : []));
  press('插入图片');
  await waitFor(() => expect(sources()).toHaveLength(1));
  editor.state.doc.descendants((node, at) => {
    if (node.type.name === 'image') act(() => void editor.commands.setNodeSelection(at));
  });
  press('插入图片');
  await waitFor(() => expect(sources()).toEqual(['https://a.io/1.png', 'https://a.io/2.png']));
});

test('a signature keeps content that cannot be edited, and opening it does not change it', async () => {
  const { editor, onChange } = await open('<ul><li>Fair</li></ul>', {
    ...SIGNATURE_EDITOR_PROPS,
    onPickImage: async () => null,
  });
  expect(toolbar()).toEqual([
    '加粗',
    '斜体',
    '下划线',
    '链接',
    '插入图片',
    '插入「logo 左 + 文字右」',
    '清除格式',
    '撤销',
    '重做',
  ]);
  expect(screen.getByText(/会原样保留、不影响发送/)).toBeTruthy();
  act(() => void editor.commands.focus('end'));
  expect(onChange).not.toHaveBeenCalled();
  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size, '<p>Li Na</p>'));
  expect(onChange.mock.lastCall?.[0]).toMatch(/<ul><li>Fair<\/li><\/ul><\/td><\/tr>.*>Li Na<\/td>/);
  press('插入「logo 左 + 文字右」');
  expect(await screen.findByText('未放 logo')).toBeTruthy();
  press('删除整块');
  press('删除这段');
  expect(onChange.mock.lastCall?.[0]).not.toContain('Fair');
});

test('reports a warning once until it is resolved', async () => {
  const { editor, onWarning } = await open('', SIGNATURE_EDITOR_PROPS);
  const picture = { type: 'image', attrs: { src: 'https://a.io/a.png' } };
  act(() => void editor.commands.setContent([picture, picture, picture, picture]));
  act(() => void editor.commands.insertContent('a'));
  act(() => void editor.commands.setContent('a'));
  act(() => void editor.commands.setContent([picture, picture, picture, picture]));
  expect(onWarning.mock.calls).toEqual([['签名最多 3 张图片'], ['签名最多 3 张图片']]);
});

test('pasted and stored text keeps cells, lines, spaces and raised digits, but no images with local paths', async () => {
  // A table that contains a whole paragraph is a layout table.
  const text = 'We make lamps for shops. '.repeat(13).trim();
  const prices = `<table><tbody><tr><th>MOQ</th><th>Price</th></tr><tr><td><p>100</p></td><td>5.20</td></tr><tr><td>${text}</td></tr></tbody></table>`;
  const rows = `<p>MOQ&nbsp;&nbsp;&nbsp; Price<br>100&nbsp;&nbsp;&nbsp; 5.20</p><p>${text}</p>`;
  const lines = '<div>Mill Lane 5</div><div>York</div><div><br></div>';
  const stored = `<p>10<span style="vertical-align:super;font-size:smaller">6</span></p>${prices}${lines}<p>Bye`;
  const { surface, editor, onChange } = await open(stored.replace(/<(\/?)span[^>]*>/g, '<$1sup>'));
  const paste = (type: string, content: string) =>
    fireEvent.paste(surface, {
      clipboardData: {
        files: [],
        types: [type],
        getData: (asked: string) => (asked === type ? content : ''),
      },
    });

  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!'));
  expect(onChange).toHaveBeenLastCalledWith(`${stored}!</p>`);
  act(() => void editor.commands.selectAll());
  paste(
    'text/html',
    `<p>10<sup>6</sup> m<SUP class="x">2</SUP> <img class="emoji" alt="👍🏽" src="data:image/gif;base64,AA"></p><img src="file:///C:/Users/wang/clip_image001.png">${prices}`,
  );
  expect(onChange).toHaveBeenLastCalledWith(`<p>10⁶ m² 👍🏽</p>${rows}`);
  act(() => void editor.commands.selectAll());
  paste('text/plain', 'Acme Ltd\r\n5   Mill Lane\r\n\r\nDear Ann,\r\nA1\t60 * 40 * 30');
  expect(onChange).toHaveBeenLastCalledWith(
    '<p>Acme Ltd<br>5&nbsp;&nbsp; Mill Lane</p><p>Dear Ann,<br>A1&nbsp;&nbsp;&nbsp; 60 * 40 * 30</p>',
  );
});

const pasteHtml = (surface: HTMLElement, html: string) =>
  fireEvent.paste(surface, {
    clipboardData: {
      files: [],
      types: ['text/html'],
      getData: (type: string) => (type === 'text/html' ? html : ''),
    },
  });
const word = (distance: string, ...lines: string[]) =>
  `<style>p.MsoNormal, li.MsoNormal {margin:0cm; margin-bottom:${distance}}</style>${lines.map((line) => `<p class=MsoNormal>${line}</p>`).join('\n')}`;
const google = (line: string) =>
  `<p dir="ltr" style="margin-top:0pt;margin-bottom:0pt;"><span>${line}</span></p>`;
test.each([
  ['Gmail', '<div dir="ltr">Hi,<div><br></div><div>Mill Lane 5</div><div>York</div></div>'],
  ['Apple Mail', '<div>Hi,</div><div><br></div><div>Mill Lane 5<br>York</div>'],
  ['Outlook', word('.0001pt', 'Hi,', '<o:p>&nbsp;</o:p>', 'Mill Lane 5', 'York')],
  ['Word', word('8.0pt', 'Hi,', 'Mill Lane 5<br>York')],
  [
    'Google Docs',
    `<b style="font-weight:normal">${google('Hi,')}<br>${google('Mill Lane 5')}${google('York')}</b>`,
  ],
])('keeps lines and paragraphs pasted from %s', async (_, html) => {
  const { surface, onChange } = await open('');
  pasteHtml(surface, html);
  expect(onChange).toHaveBeenLastCalledWith('<p>Hi,</p><p>Mill Lane 5<br>York</p>');
});

test('keeps paragraphs pasted from a web page, also if they are divs', async () => {
  const { surface, onChange } = await open('');
  const text = 'We make lamps for shops. '.repeat(5).trim();
  pasteHtml(surface, `<div><div>${text}</div><div>${text}</div></div>`);
  expect(onChange).toHaveBeenLastCalledWith(`<p>${text}</p><p>${text}</p>`);
});

test.each([
  ['Word', '<p>1,5 × 10<sup><span lang=EN-US>6 </span></sup>pcs, 10<sup>−5</sup>/K</p>'],
  [
    'Google Docs',
    '<p>1,5 × 10<span style="font-size:0.6em;vertical-align:super;">6 </span>pcs, 10<span style="vertical-align:super">-5</span>/K</p>',
  ],
])('powers pasted from %s stay raised', async (_, html) => {
  const { surface, onChange } = await open('');
  pasteHtml(surface, html);
  expect(onChange).toHaveBeenLastCalledWith('<p>1,5 × 10⁶ pcs, 10⁻⁵/K</p>');
});

test('texts that a web page shows on separate lines do not run together', async () => {
  const { surface, onChange } = await open('');
  pasteHtml(
    surface,
    '<div><span style="display: block;">100</span><span style="display: block;">200</span></div><div style="display: flex;"><span>300</span><span>400</span></div><p><span style="white-space: pre-wrap;">500\n600</span></p>',
  );
  expect(onChange).toHaveBeenLastCalledWith('<p>100<br>200</p><p>300<br>400</p><p>500<br>600</p>');
});

test.each([
  ['a web page', '<span style="color:red">very<span> </span></span>'],
  ['the mail itself', '<p data-pm-slice="1 1 []">very </p>'],
])('a word pasted from %s keeps its trailing space', async (_, html) => {
  const { surface, editor, onChange } = await open('<p>A nice lamp</p>');
  act(() => void editor.commands.setTextSelection(3));
  pasteHtml(surface, html);
  expect(onChange).toHaveBeenLastCalledWith('<p>A very nice lamp</p>');
});

const prices = (price = '5.20') =>
  `<table style="mso-table-lspace:0pt" border="1"><colgroup><col width="80"></colgroup><tbody><tr><th>MOQ</th><th>Price</th></tr><tr><td><p>100</p></td><td bgcolor="#eeffee">${price}</td></tr><tr><td height="9" colspan="2"></td></tr><tr><td>500</td></tr></tbody></table>`;
test('a table can be edited, keeps rows of different length, and can be deleted and restored', async () => {
  const { surface, editor, onChange } = await open(`${prices()}<p>Bye</p>`);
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
  pasteHtml(surface, copied.dom.innerHTML);
  expect(onChange.mock.lastCall?.[0]).toMatch(/^<p>Bye<\/p><table [^>]*>.*5\.20.*<\/table>$/);
  press('撤销');
  press('撤销');
  expect(onChange).toHaveBeenLastCalledWith(`${prices()}<p>Bye</p>`);
});

const PICTURE = '<img src="https://a.io/a.png">';
test.each([
  ['pasted in the middle', (_: Editor, surface: HTMLElement) => pasteHtml(surface, PICTURE)],
  [
    'that is selected',
    (editor: Editor) => {
      editor.commands.insertContentAt(6, PICTURE);
      editor.commands.setNodeSelection(6);
    },
  ],
])('text typed after an image %s starts a new line and is a separate undo step', async (_, prepare) => {
  const { surface, editor, onChange } = await open('<p>See</p><p>Yours</p>');
  act(() => void editor.chain().setTextSelection(4).insertContent('!').run());
  act(() => void prepare(editor, surface));
  fireEvent.keyDown(surface, { key: 'T' });
  act(() => editor.view.dispatch(editor.state.tr.insertText('Thanks')));
  const before = /^<p>See!<\/p><p><img [^>]*><\/p>/.source;
  expect(onChange.mock.lastCall?.[0]).toMatch(new RegExp(`${before}<p>Thanks</p><p>Yours</p>$`));
  if (_ !== 'pasted in the middle') return;
  press('撤销');
  expect(onChange.mock.lastCall?.[0]).toMatch(new RegExp(`${before}<p>Yours</p>$`));
  press('撤销');
  expect(onChange).toHaveBeenLastCalledWith('<p>See!</p><p>Yours</p>');
});

test.each([
  ['<ul><li>a</li><li>b</li></ul>', '<p>See</p><ul><li>a</li><li>b!</li></ul><p>Yours</p>'],
  [`${PICTURE}<p>Thanks</p>`, `<p>See</p>${PICTURE}<p>Thanks!</p><p>Yours</p>`],
  [PICTURE, `<p>See</p>${PICTURE}<p>!</p>${PICTURE}<p>Yours</p>`, PICTURE],
  [PICTURE, `<p>See</p>${PICTURE}<p>!</p><p>below</p><p>Yours</p>`, '', '<br>below'],
])('after pasting %s the caret is behind it: %s', async (pasted, html, next = '', line = '') => {
  const { surface, editor, onChange } = await open(`<p>See${line}</p>${next}<p>Yours</p>`);
  act(() => void editor.commands.setTextSelection(4));
  pasteHtml(surface, pasted);
  act(() => editor.view.dispatch(editor.state.tr.insertText('!')));
  expect(onChange.mock.lastCall?.[0].replace(/<p><img[^>]*><\/p>/g, PICTURE)).toBe(html);
});

test('pressing an image at the start of a mail selects it', async () => {
  const { surface, editor } = await open(`${PICTURE}<p>Dear Ann</p>`);
  fireEvent.mouseDown(surface);
  // The engine updates the browser's selection only when its own selection changes.
  expect(editor.state.selection.empty).toBe(true);
});

test('empty lines at the end of paragraphs and list items are preserved when stored and loaded', async () => {
  const { editor, onChange, setValue } = await open('<p>Dear Ann,<br></p><p>Hi</p>');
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

const GREY = 'style="color:#333333;font-size:15px"';
test('a mail keeps its formatting, and new text is formatted like the text above', async () => {
  const rest = `<center ${GREY}>See <b style="color:#cc0000">new</b></center><ul ${GREY}><li>a</li></ul>`;
  const { surface, editor, onChange } = await open(`<p ${GREY}>Hi</p>${rest}<p>Lin</p>`);
  act(() => void editor.commands.insertContentAt(3, '!'));
  const written = `<div ${GREY} align="center">See <span style="color:#cc0000"><strong>new</strong></span></div><ul ${GREY}><li>a</li></ul><p>Lin</p>`;
  expect(onChange).toHaveBeenLastCalledWith(`<p ${GREY}>Hi!</p>${written}`);
  act(() => void editor.commands.setTextSelection(4));
  pasteHtml(surface, '<p>?</p><p style="color:#00ff00"><span style="color:red">web</span></p>');
  expect(onChange).toHaveBeenLastCalledWith(`<p ${GREY}>Hi!?</p><p ${GREY}>web</p>${written}`);
  // Outlook formats the text instead of the paragraph.
  act(() => void editor.commands.setContent(`<p><span ${GREY}>Hi</span></p>`));
  act(() => void editor.commands.setTextSelection(3));
  pasteHtml(surface, '<p>?</p><p>web</p>');
  expect(onChange).toHaveBeenLastCalledWith(`<p><span ${GREY}>Hi?</span></p><p><span ${GREY}>web</span></p>`);
});

/** The position of a text; `offset` counts from its start. */
function positionOf(editor: Editor, text: string, offset = 0): number {
  let found = -1;
  editor.state.doc.descendants((node, at) => {
    if (node.text === text) found = at + offset;
  });
  return found;
}

test.each([
  ['a mail', 'MAIL'],
  ['a mail with the font of its page', '<div style="font-family:Georgia">MAIL</div>'],
])('text copied within %s keeps its empty lines and its looks', async (_, page) => {
  const lines = `<p ${GREY}>Dear Ann,</p><p><br></p><div>thank you.<br><br></div><h2>Offer</h2><p style="mso-x:1;color:red">Lin</p>`;
  const mail = (end: string) => page.replace('MAIL', `${lines}<p style="color:blue">Bye</p>${end}`);
  const { surface, editor, onChange } = await open(mail('<p><br></p>'));
  const [from, to] = [positionOf(editor, 'Dear Ann,'), positionOf(editor, 'Lin', 3)];
  act(() => void editor.commands.setTextSelection({ from, to }));
  const copied = editor.view.serializeForClipboard(editor.state.selection.content());
  act(() => void editor.commands.setTextSelection(editor.state.doc.content.size - 1));
  pasteHtml(surface, copied.dom.innerHTML);
  expect(onChange).toHaveBeenLastCalledWith(mail(lines));
});

test.each([
  ['a row', 'b', '<tr><td>a</td><td>b</td></tr>'],
  ['a table', 'e', '<tr><td>a</td><td>b</td></tr><tr><td>cd</td><td>e</td></tr>'],
])('cells copied from %s keep their borders, and replace no text', async (_, last, rows) => {
  const { surface, editor, onChange } = await open(
    '<table border="1"><tbody><tr><td>a</td><td>b</td></tr><tr><td>cd</td><td>e</td></tr></tbody></table><p>Bye</p>',
  );
  const [anchorCell, headCell] = [positionOf(editor, 'a', -2), positionOf(editor, last, -2)];
  act(() => void editor.commands.setCellSelection({ anchorCell, headCell }));
  const copied = editor.view.serializeForClipboard(editor.state.selection.content());
  act(() => void editor.commands.setTextSelection(positionOf(editor, 'cd', 1)));
  pasteHtml(surface, copied.dom.innerHTML);
  expect(onChange.mock.lastCall?.[0]).toContain(
    `<td>c<table border="1"><tbody>${rows}</tbody></table>d</td><td>e</td>`,
  );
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
  const { surface, editor, onChange } = await open(before);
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
  const { editor, onChange } = await open(`${html}<p>Yours</p>`);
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
    'the colours of blocks within a link',
    '<a href="https://a.io" style="color:blue;padding:9px"><div>Sale</div><div style="color:red">now</div></a><p>Lin</p>',
    '<div><a href="https://a.io" style="color:blue">Sale</a></div><div style="color:red"><a href="https://a.io" style="color:red">now</a></div><p>Lin!</p>',
  ],
])('an edited mail keeps %s', async (_, html, expected) => {
  const { editor, onChange } = await open(html);
  editor.state.doc.descendants((node, at) => {
    if (node.text?.endsWith('Lin')) act(() => void editor.commands.insertContentAt(at + node.nodeSize, '!'));
  });
  const [written] = onChange.mock.lastCall ?? [];
  expect(written.replaceAll(' rel="noopener noreferrer nofollow"', '')).toBe(expected);
});

test('text added at the end of a mail has the font of its page', async () => {
  const { editor, onChange } = await open('<body style="font-family:Georgia"><p>Hi</p><p>Lin</p></body>');
  act(() => void editor.chain().focus('end').splitBlock().insertContent('PS').run());
  act(() => editor.view.dispatch(editor.state.tr.setSelection(new GapCursor(editor.state.doc.resolve(0)))));
  act(() => void editor.commands.insertContent('X'));
  expect(onChange).toHaveBeenLastCalledWith(
    '<div style="font-family:Georgia"><p>XHi</p><p>Lin</p><p>PS</p></div>',
  );
});

test('text made bold or a list looks the same to the recipient', async () => {
  const { editor, onChange } = await open(`<p style="color:red;font-weight:300">Hi</p>`);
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
  const { surface, editor } = await open(
    `<p style="mso-x:1;color:#333"><a href="https://a.io" style="font-weight:600;padding:9px">Buy</a><span style="color:red">!</span></p>${button}<div style="padding:9px"><p>Hi</p></div><p>Lin</p>`,
  );
  const read = editor.view.someProp('domParser')?.parse(surface);
  expect(read?.toJSON()).toEqual(editor.getJSON());
});

test('a new line below a heading in a cell is formatted like its text, and joining lines does not split a quote', async () => {
  const { surface, editor, onChange } = await open(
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
  const { surface, editor, onChange } = await open('<ol><li>a</li><li>b</li><li>c</li></ol>');
  act(() => void editor.chain().deleteRange({ from: 8, to: 9 }).setTextSelection(8).run());
  fireEvent.keyDown(surface, { key: 'Backspace' });
  fireEvent.keyDown(surface, { key: 'Backspace' });
  expect(onChange).toHaveBeenLastCalledWith('<ol><li>a</li><li>c</li></ol>');
});

test('Delete at the end of a list does not move the row below into its cell', async () => {
  const { surface, editor, onChange } = await open(
    '<table><tbody><tr><td><ul><li>a</li></ul></td></tr><tr><td>b</td></tr></tbody></table>',
  );
  act(() => void editor.commands.setTextSelection(positionOf(editor, 'a', 1)));
  fireEvent.keyDown(surface, { key: 'Delete' });
  expect(onChange).not.toHaveBeenCalled();
});

test('merged styles preserve relative font sizes', async () => {
  const { editor, onChange } = await open(
    '<p><span style="font-size:12pt">46<sup>th</sup><span style="font-size:150%">!</span></span></p>',
  );
  act(() => void editor.commands.insertContentAt(1, 'x'));
  const sizes = [...(onChange.mock.lastCall?.[0].matchAll(/font-size:([^;"]+)/g) ?? [])].map(
    ([, size]) => size,
  );
  expect(sizes).toEqual(['12pt', '10pt', '18pt']);
});

test('replacing the text of a button preserves its link and formatting', async () => {
  const { editor, onChange } = await open(button);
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
  const { surface, editor, onChange } = await open(`<p>See ${PICTURE} here</p>`);
  act(() => void editor.commands.setNodeSelection(5));
  fireEvent.keyDown(surface, { key: '!' });
  act(() => editor.view.dispatch(editor.state.tr.insertText('!')));
  expect(onChange).toHaveBeenLastCalledWith(`<p>See ${PICTURE}! here</p>`);
});

test('links and formatting around blocks are moved to their text and merged', async () => {
  const { editor, onChange } = await open(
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
  const { surface, editor, onChange } = await open(`${table}${table}<p>Bye</p>`);
  act(() => void editor.commands.setTextSelection(cell === 'a' ? 4 : 10));
  fireEvent.keyDown(surface, { key });
  act(() => editor.view.dispatch(editor.state.tr.insertText('Hi')));
  expect(onChange).toHaveBeenLastCalledWith(html.replaceAll('TABLE', table));
});

test('in the text beside a logo, images are inserted below the block, and clearing formats keeps the text', async () => {
  const text = { type: 'text', text: 'Lin', marks: [{ type: 'bold' }] };
  const layout = { type: 'signatureLayout', content: [{ type: 'paragraph', content: [text] }] };
  const stored = SIGNATURE_EDITOR_PROPS.contentConverter.fromDoc({ type: 'doc', content: [layout] }).html;
  const { editor } = await open(stored, {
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

test('cells pasted from a spreadsheet have borders, which were defined in its style sheet', async () => {
  const { surface, onChange } = await open('');
  pasteHtml(
    surface,
    `<style>.xl65 {border:.5pt solid}</style><table border=0><tr><td class=xl65>A1<td>5.20<tr><td>A2<td>6</table>`,
  );
  expect(onChange.mock.lastCall?.[0]).toMatch(
    /^<table [^>]*>.*<td [^>]*border:1px solid #bfbfbf[^>]*>5.20<\/td>.*<\/table>$/,
  );
});

test('hidden rows and columns of a spreadsheet are not pasted', async () => {
  const { surface, onChange } = await open('');
  pasteHtml(
    surface,
    `<table><col><col span=2 style='display:none;mso-width-alt:0'><col>
      <tr><td colspan=4>Offer</td></tr>
      <tr><td rowspan=3>A1</td><td width=0>cost</td><td>5.10</td><td>5.20</td></tr>
      <tr style='display:none'><td>cost</td><td>5.10</td><td>old</td></tr>
      <tr><td>cost</td><td>5.10</td><td>6.20</td></tr>
      <tr><td>A2<span style='display:none;mso-hide:all'>cost</span></td><td>cost</td><td>5.10</td><td>7.20</td></tr>
      <tr style='display:none'><td rowspan=2>A3</td><td>cost</td><td>5.10</td><td>old</td></tr>
      <tr><td>cost</td><td>5.10</td><td>8.20</td></tr></table>`,
  );
  const table = new DOMParser()
    .parseFromString(onChange.mock.lastCall?.[0], 'text/html')
    .querySelector('table');
  const rows = [...(table?.rows ?? [])].map((row) =>
    [...row.cells].map((cell) => `${cell.textContent} ${cell.colSpan}×${cell.rowSpan}`),
  );
  expect(rows).toEqual([
    ['Offer 2×1'],
    ['A1 1×2', '5.20 1×1'],
    ['6.20 1×1'],
    ['A2 1×1', '7.20 1×1'],
    ['A3 1×1', '8.20 1×1'],
  ]);
});

test('comments of Word documents are not pasted', async () => {
  const { surface, onChange } = await open('');
  pasteHtml(
    surface,
    `<p class=MsoNormal>We offer <a style='mso-comment-reference:U_1'>5.20</a><span class=MsoCommentReference><span style='font-size:8.0pt'><![if !supportAnnotations]><a class=msocomanchor href="#_msocom_1">[U1]</a><![endif]><span style='mso-special-character:comment'>&nbsp;</span></span></span> USD</p><div style='mso-element:comment-list'><![if !supportAnnotations]><hr class=msocomoff><![endif]><div style='mso-element:comment'><p class=MsoCommentText>cost is 4.10</p></div></div>`,
  );
  expect(onChange).toHaveBeenLastCalledWith('<p>We offer 5.20 USD</p>');
});

const wordItem = (level: number, marker: string, text: string) =>
  `<p class=MsoListParagraph style='mso-list:l0 level${level} lfo1'><![if !supportLists]><span style='font-family:Wingdings;mso-list:\nIgnore'>${marker}<span>&nbsp; </span></span><![endif]>${text}</p>`;
test('a list pasted from Word becomes a list, without letters for its bullets', async () => {
  const { surface, onChange } = await open('');
  const html = `<p>Offer <span style='font-family:Wingdings'>J</span></p>${wordItem(1, 'l', '5W')}${wordItem(2, 'n', 'white')}${wordItem(1, 'l', '7W')}<p>Terms</p>${wordItem(1, '3.', 'FOB')}`;
  pasteHtml(surface, html);
  expect(onChange).toHaveBeenLastCalledWith(
    '<p>Offer 🙂</p><ul><li>5W<ul><li>white</li></ul></li><li>7W</li></ul><p>Terms</p><ol start="3"><li>FOB</li></ol>',
  );
});

test('a pasted screenshot is uploaded, and the caret is behind it', async () => {
  const onPickImage = vi.fn(async () => 'https://a.io/shot.png');
  const { surface, editor, onChange } = await open('<p>See</p>', { onPickImage });
  act(() => void editor.commands.setTextSelection(4));
  const shot = new File(['x'], 'image.png', { type: 'image/png' });
  // macOS adds the file name as text.
  fireEvent.paste(surface, {
    clipboardData: {
      files: [shot],
      types: ['text/plain', 'Files'],
      getData: (type: string) => (type === 'text/plain' ? 'image.png' : ''),
    },
  });
  await waitFor(() => expect(onChange).toHaveBeenCalled());
  expect(onPickImage).toHaveBeenCalledExactlyOnceWith(shot);
  act(() => editor.view.dispatch(editor.state.tr.insertText('Thanks')));
  expect(onChange.mock.lastCall?.[0]).toMatch(
    /<p><img src="https:\/\/a.io\/shot.png"[^>]*><\/p><p>Thanks<\/p>$/,
  );
});

test('embedded images of pasted text are uploaded, or removed if that fails', async () => {
  const onPickImage = vi.fn(async (file?: File) =>
    file?.type === 'image/png' ? 'https://a.io/1.png' : null,
  );
  const { surface, onChange } = await open('', { onPickImage });
  const html =
    '<p>New</p><img src="data:image/png;base64,iVBORw0K"><p>and</p><img src="data:image/gif;base64,R0lGOD=="><img src="cid:a@b"><p>Bye</p>';
  pasteHtml(surface, html);
  await waitFor(() =>
    expect(onChange.mock.lastCall?.[0]).toMatch(
      /^<p>New<\/p><p><img src="https:\/\/a.io\/1.png"[^>]*><\/p><p>and<\/p><p>Bye<\/p>$/,
    ),
  );
  expect(onPickImage).toHaveBeenCalledTimes(2);
});

test('a copied signature keeps its logo, as an image address in mails and unchanged in signatures', async () => {
  const logo = 'sigimg:public-resource/u/logo.png';
  const first = await open('', SIGNATURE_EDITOR_PROPS);
  const text = { type: 'paragraph', content: [{ type: 'text', text: 'Lin' }] };
  const layout = { type: 'signatureLayout', attrs: { imageSrc: logo }, content: [text] };
  const row = '<tr><td><span style="color: #c00">Sales<br>Ningbo</span></td></tr>';
  const coloured = { type: 'signatureRaw', attrs: { row } };
  act(() => void first.editor.chain().setContent([layout, coloured]).selectAll().run());
  const stored = first.onChange.mock.lastCall?.[0];
  // The selection starts at the logo, where the browser would copy the rendered elements.
  const cell = (await screen.findByRole('button', { name: '换 logo' })).closest('table') as HTMLElement;
  Object.defineProperty(cell, 'isContentEditable', { value: true });
  const setData = vi.fn();
  fireEvent.copy(cell, { clipboardData: { setData, clearData: vi.fn() } });
  const copied = setData.mock.calls.find(([type]) => type === 'text/html')?.[1];
  cleanup();

  const mail = await open('');
  pasteHtml(mail.surface, copied);
  expect(mail.onChange.mock.lastCall?.[0]).toMatch(
    /^<p><img src="http[^"]+\/public\/public-resource\/u\/logo.png"[^>]*><\/p><p>Lin<\/p><p>Sales<br>Ningbo<\/p>/,
  );
  cleanup();
  const second = await open('', SIGNATURE_EDITOR_PROPS);
  pasteHtml(second.surface, copied);
  expect(second.onChange.mock.lastCall?.[0]).toBe(stored);
});

test('an uploaded image is inserted even if the editor was closed meanwhile', async () => {
  let finishUpload: ((src: string) => void) | undefined;
  const onPickImage = () => new Promise<string>((resolve) => (finishUpload = resolve));
  const layout = { type: 'signatureLayout', content: [{ type: 'paragraph' }] };
  const { editor, onChange } = await open('', { ...SIGNATURE_EDITOR_PROPS, onPickImage });
  act(() => void editor.commands.setContent([layout]));
  fireEvent.click(await screen.findByRole('button', { name: '上传 logo' }));
  cleanup();
  await waitFor(() => expect(editor.isDestroyed).toBe(true));
  await act(async () => finishUpload?.('https://a.io/logo.png'));
  expect(onChange.mock.lastCall?.[0]).toContain('https://a.io/logo.png');

  const mail = await open('<p>See</p><p>Best regards</p>', { onPickImage });
  act(() => void mail.editor.commands.setTextSelection(4));
  press('插入图片');
  cleanup();
  await waitFor(() => expect(mail.editor.isDestroyed).toBe(true));
  await act(async () => finishUpload?.('https://a.io/shot.png'));
  const [stored, changed] = mail.onChange.mock.lastCall ?? [];
  expect(stored).toMatch(
    /^<p>See<\/p><p><img src="https:\/\/a.io\/shot.png"[^>]*><\/p><p>Best regards<\/p>$/,
  );
  expect(changed('<p>See</p><p>Yours</p>')).toMatch(/^<p>See<\/p><p><img [^>]*><\/p><p>Yours<\/p>$/);
  expect(changed('<p>Dear Ann</p>')).toMatch(/^<p>Dear Ann<\/p><p><img [^>]*><\/p>$/);
});

test('an uploaded image is inserted where it was pasted, even if the text was edited meanwhile', async () => {
  let finishUpload: ((src: string) => void) | undefined;
  const onPickImage = () => new Promise<string>((resolve) => (finishUpload = resolve));
  const { surface, editor, onChange } = await open('<p>See</p><p>Best regards</p>', { onPickImage });
  act(() => void editor.commands.setTextSelection(4));
  const files = [new File(['x'], 'image.png', { type: 'image/png' })];
  fireEvent.paste(surface, { clipboardData: { files, types: ['Files'], getData: () => '' } });
  act(() => editor.view.dispatch(editor.state.tr.insertText('Price?')));
  act(() => void editor.commands.selectAll());
  await act(async () => finishUpload?.('https://a.io/shot.png'));
  expect(onChange.mock.lastCall?.[0]).toMatch(
    /^<p>See<\/p><p><img src="https:\/\/a.io\/shot.png"[^>]*><\/p><p>Price\?<\/p><p>Best regards<\/p>$/,
  );
});
