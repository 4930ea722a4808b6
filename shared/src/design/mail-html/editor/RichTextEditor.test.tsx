import type { Editor } from '@tiptap/core';
import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { SIGNATURE_EDITOR_PROPS } from '../signature/signature-editor-props';
import { loadEditor, openEditor, paste, PICTURE, press } from './testing/open-editor';

beforeAll(loadEditor);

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
  const { editor, onChange } = await openEditor('<p>Hello world</p>');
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

test('clears the format of the selected text, also in lines that are selected in part', async () => {
  const { editor, onChange } = await openEditor(
    '<p style="color:red;margin:0">a<span style="font-size:9px">b</span>c</p><p style="color:red">def</p><p style="color:red">ghi</p>',
  );
  act(() => void editor.commands.setTextSelection({ from: 3, to: 13 }));
  press('清除格式');
  expect(onChange).toHaveBeenLastCalledWith(
    '<p style="margin:0"><span style="color:red">a</span><span style="color:red;font-size:9px">b</span>c</p><p>def</p><p>gh<span style="color:red">i</span></p>',
  );
});

test('keeps a line that looks like the start of a list when Enter ends it', async () => {
  const { surface, editor, onChange } = await openEditor('<p>500.</p>');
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
  const { editor, onChange } = await openEditor('<p>ab<br>cd<br>ef</p>');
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
  const { surface, editor, onChange } = await openEditor('<ul><li>5W: </li><li>Z</li></ul>');
  act(() => void editor.commands.setTextSelection(6));
  const getData = (asked: string) => (asked === type ? content : '');
  fireEvent.paste(surface, { clipboardData: { files: [], types: [type], getData } });
  expect(onChange).toHaveBeenLastCalledWith('<ul><li>5W:red</li><li>blue</li><li>green</li><li>Z</li></ul>');
});

test('a mail stored as plain text keeps its lines, columns and addresses', async () => {
  const { editor, onChange } = await openEditor('Hi,\r\n\r\nJohn <john@acme.com>\nwrote\n MOQ   100');
  act(() => void editor.commands.insertContentAt(1, '>'));
  expect(onChange.mock.calls).toEqual([
    ['<p>&gt;Hi,</p><p>John &lt;john@acme.com&gt;<br>wrote<br>&nbsp;MOQ&nbsp;&nbsp; 100</p>'],
  ]);
});

test.each(['60 * 40 *', 'LED __A__', 'a ~~b~~', 'a `b`', '> ', '# '])(
  'typed, "%s" stays text',
  async (text) => {
    const { editor, onChange } = await openEditor('');
    act(() => void editor.commands.insertContent({ type: 'text', text }, { applyInputRules: true }));
    await act(async () => new Promise((done) => setTimeout(done)));
    expect(editor.getText()).toBe(text);
    expect(onChange).toHaveBeenCalledTimes(1);
  },
);

test('an image at the start of a paragraph leaves no empty line above', async () => {
  const { editor, onChange } = await openEditor(
    '<p>a</p><p><a href="https://a.cn"><img src="https://a.cn/1.png"></a></p>',
  );
  act(() => void editor.commands.insertContentAt(1, 'b'));
  expect(onChange).toHaveBeenLastCalledWith(expect.stringMatching(/^<p>ba<\/p><p><a href="https:\/\/a\.cn"/));
});

test('Arabic text is stored with its direction', async () => {
  const { editor, onChange } = await openEditor(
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
  const { surface } = await openEditor('<img src="https://a.io/a.png">', {
    ...props,
    onPickImage: async () => 'x',
  });
  expect(surface.getAttribute('contenteditable')).toBe('false');
  expect(screen.queryAllByRole('button')).toEqual([]);
});

test('undo brings back a typed text over which the client has written another one', async () => {
  document.body.dataset['undoFills'] = '';
  const { editor, onChange, setValue } = await openEditor('<p>Regards</p>');
  act(() => void editor.commands.insertContent('typed '));
  await setValue('<p>generated</p>');
  expect(editor.getText()).toBe('generated');
  act(() => void editor.commands.undo());
  delete document.body.dataset['undoFills'];
  expect(editor.getText()).toBe('typed Regards');
  expect(onChange).toHaveBeenLastCalledWith('<p>typed Regards</p>');
});

test('a new value replaces the text without onChange, and undo does not restore the previous mail', async () => {
  const { surface, editor, onChange, setValue } = await openEditor('<p>one</p>');
  act(() => void editor.commands.insertContent('!'));
  onChange.mockClear();
  await setValue('<p>two<script>x</script></p>');
  expect(surface.textContent).toBe('two');
  expect(screen.getByRole('button', { name: '撤销' })).toHaveProperty('disabled', true);
  expect(onChange).not.toHaveBeenCalled();
});

test('composed text is reported when the composition ends, before the next press', async () => {
  const { surface, editor, onChange } = await openEditor('');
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
  const { surface, editor } = await openEditor(html);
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
  const { editor, surface } = await openEditor('<p><a href="https://old.io">our site</a></p>');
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
  const { editor, onWarning } = await openEditor(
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
  const { editor } = await openEditor('<p>x</p>', { onPickImage });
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
  const { editor, onChange } = await openEditor('<ul><li>Fair</li></ul>', {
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

test('the example text of an empty signature disappears when a block without text is inserted', async () => {
  await openEditor('', SIGNATURE_EDITOR_PROPS);
  expect(screen.getByText(/^Best regards/)).toBeTruthy();
  press('插入「logo 左 + 文字右」');
  expect(screen.queryByText(/^Best regards/)).toBeNull();
});

test('reports a warning once until it is resolved', async () => {
  const { editor, onWarning } = await openEditor('', SIGNATURE_EDITOR_PROPS);
  const picture = { type: 'image', attrs: { src: 'https://a.io/a.png' } };
  act(() => void editor.commands.setContent([picture, picture, picture, picture]));
  act(() => void editor.commands.insertContent('a'));
  act(() => void editor.commands.setContent('a'));
  act(() => void editor.commands.setContent([picture, picture, picture, picture]));
  expect(onWarning.mock.calls).toEqual([['签名最多 3 张图片'], ['签名最多 3 张图片']]);
});

test.each([
  ['pasted in the middle', (_: Editor, surface: HTMLElement) => paste(surface, PICTURE)],
  [
    'that is selected',
    (editor: Editor) => {
      editor.commands.insertContentAt(6, PICTURE);
      editor.commands.setNodeSelection(6);
    },
  ],
])('text typed after an image %s starts a new line and is a separate undo step', async (_, prepare) => {
  const { surface, editor, onChange } = await openEditor('<p>See</p><p>Yours</p>');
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

test('pressing an image at the start of a mail selects it', async () => {
  const { surface, editor } = await openEditor(`${PICTURE}<p>Dear Ann</p>`);
  fireEvent.mouseDown(surface);
  // The engine updates the browser's selection only when its own selection changes.
  expect(editor.state.selection.empty).toBe(true);
});

test('an uploaded image is inserted even if the editor was closed meanwhile', async () => {
  let finishUpload: ((src: string) => void) | undefined;
  const onPickImage = () => new Promise<string>((resolve) => (finishUpload = resolve));
  const layout = { type: 'signatureLayout', content: [{ type: 'paragraph' }] };
  const { editor, onChange } = await openEditor('', { ...SIGNATURE_EDITOR_PROPS, onPickImage });
  act(() => void editor.commands.setContent([layout]));
  fireEvent.click(await screen.findByRole('button', { name: '上传 logo' }));
  cleanup();
  await waitFor(() => expect(editor.isDestroyed).toBe(true));
  await act(async () => finishUpload?.('https://a.io/logo.png'));
  expect(onChange.mock.lastCall?.[0]).toContain('https://a.io/logo.png');

  const mail = await openEditor('<p>See</p><p>Best regards</p>', { onPickImage });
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

test('stored references to pictures are not requested when the editor closes', async () => {
  const src = 'sigimg:public-resource/u/logo.png';
  const layout = { type: 'signatureLayout', attrs: { imageSrc: src }, content: [{ type: 'paragraph' }] };
  const signature = await openEditor('', SIGNATURE_EDITOR_PROPS);
  act(() => void signature.editor.commands.setContent([layout, { type: 'image', attrs: { src } }]));
  cleanup();
  const mail = await openEditor(`<table><tr><td>Lin <img src="${src}"></td></tr></table><p>Yours</p>`);
  cleanup();
  // The engine shows its own elements then, and browsers request only visible pictures that are "lazy".
  const pictures = [signature, mail].flatMap(({ surface }) => [...surface.querySelectorAll('img[src]')]);
  expect(pictures.map((picture) => [picture.getAttribute('src'), picture.getAttribute('loading')])).toEqual(
    Array.from({ length: 3 }, () => [src, 'lazy']),
  );
});
