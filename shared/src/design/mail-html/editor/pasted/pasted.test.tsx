import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { SIGNATURE_EDITOR_PROPS } from '../../signature/signature-editor-props';
import { GREY, loadEditor, openEditor, paste, PICTURE, positionOf } from '../testing/open-editor';

beforeAll(loadEditor);

test('pasted and stored text keeps cells, lines, spaces and raised digits, but no images with local paths', async () => {
  // A table that contains a whole paragraph is a layout table.
  const text = 'We make lamps for shops. '.repeat(13).trim();
  const prices = `<table><tbody><tr><th>MOQ</th><th>Price</th></tr><tr><td><p>100</p></td><td>5.20</td></tr><tr><td>${text}</td></tr></tbody></table>`;
  const rows = `<p>MOQ&nbsp;&nbsp;&nbsp; Price<br>100&nbsp;&nbsp;&nbsp; 5.20</p><p>${text}</p>`;
  const lines = '<div>Mill Lane 5</div><div>York</div><div><br></div>';
  const stored = `<p>10<span style="vertical-align:super;font-size:smaller">6</span></p>${prices}${lines}<p>Bye`;
  const { surface, editor, onChange } = await openEditor(stored.replace(/<(\/?)span[^>]*>/g, '<$1sup>'));

  act(() => void editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!'));
  expect(onChange).toHaveBeenLastCalledWith(`${stored}!</p>`);
  act(() => void editor.commands.selectAll());
  paste(
    surface,
    `<p>10<sup>6</sup> m<SUP class="x">2</SUP> <img class="emoji" alt="👍🏽" src="data:image/gif;base64,AA"></p><img src="file:///C:/Users/wang/clip_image001.png">${prices}`,
  );
  expect(onChange).toHaveBeenLastCalledWith(`<p>10⁶ m² 👍🏽</p>${rows}`);
  act(() => void editor.commands.selectAll());
  paste(surface, 'Acme Ltd\r\n5   Mill Lane\r\n\r\nDear Ann,\r\nA1\t60 * 40 * 30', 'text/plain');
  expect(onChange).toHaveBeenLastCalledWith(
    '<p>Acme Ltd<br>5&nbsp;&nbsp; Mill Lane</p><p>Dear Ann,<br>A1&nbsp;&nbsp;&nbsp; 60 * 40 * 30</p>',
  );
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
  [
    'a dark web page that was written in a similar editor',
    '<p data-pm-slice="1 1 []" style="color:white">Hi,</p><p style="color:white">Mill Lane 5<br>York</p>',
  ],
])('keeps lines and paragraphs pasted from %s', async (_, html) => {
  const { surface, onChange } = await openEditor('');
  paste(surface, html);
  expect(onChange).toHaveBeenLastCalledWith('<p>Hi,</p><p>Mill Lane 5<br>York</p>');
});

test('keeps paragraphs pasted from a web page, also if they are divs', async () => {
  const { surface, onChange } = await openEditor('');
  const text = 'We make lamps for shops. '.repeat(5).trim();
  paste(surface, `<div><div>${text}</div><div>${text}</div></div>`);
  expect(onChange).toHaveBeenLastCalledWith(`<p>${text}</p><p>${text}</p>`);
});

test.each([
  ['Word', '<p>1,5 × 10<sup><span lang=EN-US>6 </span></sup>pcs, 10<sup>−5</sup>/K</p>'],
  [
    'Google Docs',
    '<p>1,5 × 10<span style="font-size:0.6em;vertical-align:super;">6 </span>pcs, 10<span style="vertical-align:super">-5</span>/K</p>',
  ],
])('powers pasted from %s stay raised', async (_, html) => {
  const { surface, onChange } = await openEditor('');
  paste(surface, html);
  expect(onChange).toHaveBeenLastCalledWith('<p>1,5 × 10⁶ pcs, 10⁻⁵/K</p>');
});

test('texts that a web page shows on separate lines do not run together', async () => {
  const { surface, onChange } = await openEditor('');
  paste(
    surface,
    '<div><span style="display: block;">100</span><span style="display: block;">200</span></div><div style="display: flex;"><span>300</span><span>400</span></div><p><span style="white-space: pre-wrap;">500\n600</span></p>',
  );
  expect(onChange).toHaveBeenLastCalledWith('<p>100<br>200</p><p>300<br>400</p><p>500<br>600</p>');
});

test.each([
  ['a web page', '<span style="color:red">very<span> </span></span>'],
  ['the mail itself', '<p data-pm-slice="1 1 []">very </p><!--copied-here-->'],
])('a word pasted from %s keeps its trailing space', async (_, html) => {
  const { surface, editor, onChange } = await openEditor('<p>A nice lamp</p>');
  act(() => void editor.commands.setTextSelection(3));
  paste(surface, html);
  expect(onChange).toHaveBeenLastCalledWith('<p>A very nice lamp</p>');
});

test.each([
  ['<ul><li>a</li><li>b</li></ul>', '<p>See</p><ul><li>a</li><li>b!</li></ul><p>Yours</p>'],
  [`${PICTURE}<p>Thanks</p>`, `<p>See</p>${PICTURE}<p>Thanks!</p><p>Yours</p>`],
  [PICTURE, `<p>See</p>${PICTURE}<p>!</p>${PICTURE}<p>Yours</p>`, PICTURE],
  [PICTURE, `<p>See</p>${PICTURE}<p>!</p><p>below</p><p>Yours</p>`, '', '<br>below'],
])('after pasting %s the caret is behind it: %s', async (pasted, html, next = '', line = '') => {
  const { surface, editor, onChange } = await openEditor(`<p>See${line}</p>${next}<p>Yours</p>`);
  act(() => void editor.commands.setTextSelection(4));
  paste(surface, pasted);
  act(() => editor.view.dispatch(editor.state.tr.insertText('!')));
  expect(onChange.mock.lastCall?.[0].replace(/<p><img[^>]*><\/p>/g, PICTURE)).toBe(html);
});

test.each([
  ['a mail', 'MAIL'],
  ['a mail with the font of its page', '<div style="font-family:Georgia">MAIL</div>'],
])('text copied within %s keeps its empty lines and its looks', async (_, page) => {
  const lines = `<p ${GREY}>Dear Ann,</p><p><br></p><div>thank you.<br><br></div><h2>Offer</h2><p style="mso-x:1;color:red">Lin</p>`;
  const mail = (end: string) => page.replace('MAIL', `${lines}<p style="color:blue">Bye</p>${end}`);
  const { surface, editor, onChange } = await openEditor(mail('<p><br></p>'));
  const [from, to] = [positionOf(editor, 'Dear Ann,'), positionOf(editor, 'Lin', 3)];
  act(() => void editor.commands.setTextSelection({ from, to }));
  const copied = editor.view.serializeForClipboard(editor.state.selection.content());
  act(() => void editor.commands.setTextSelection(editor.state.doc.content.size - 1));
  paste(surface, copied.dom.innerHTML);
  expect(onChange).toHaveBeenLastCalledWith(mail(lines));
});

test.each([
  ['a row', 'b', '<tr><td>a</td><td>b</td></tr>'],
  ['a table', 'e', '<tr><td>a</td><td>b</td></tr><tr><td>cd</td><td>e</td></tr>'],
])('cells copied from %s keep their borders, and replace no text', async (_, last, rows) => {
  const { surface, editor, onChange } = await openEditor(
    '<table border="1"><tbody><tr><td>a</td><td>b</td></tr><tr><td>cd</td><td>e</td></tr></tbody></table><p>Bye</p>',
  );
  const [anchorCell, headCell] = [positionOf(editor, 'a', -2), positionOf(editor, last, -2)];
  act(() => void editor.commands.setCellSelection({ anchorCell, headCell }));
  const copied = editor.view.serializeForClipboard(editor.state.selection.content());
  act(() => void editor.commands.setTextSelection(positionOf(editor, 'cd', 1)));
  paste(surface, copied.dom.innerHTML);
  expect(onChange.mock.lastCall?.[0]).toContain(
    `<td>c<table border="1"><tbody>${rows}</tbody></table>d</td><td>e</td>`,
  );
});

test('cells pasted from a spreadsheet have borders, which were defined in its style sheet', async () => {
  const { surface, onChange } = await openEditor('');
  paste(
    surface,
    `<style>.xl65 {border:.5pt solid}</style><table border=0><tr><td class=xl65>A1<td>5.20<tr><td>A2<td>6</table>`,
  );
  expect(onChange.mock.lastCall?.[0]).toMatch(
    /^<table [^>]*>.*<td [^>]*border:1px solid #bfbfbf[^>]*>5.20<\/td>.*<\/table>$/,
  );
});

test('hidden rows and columns of a spreadsheet are not pasted', async () => {
  const { surface, onChange } = await openEditor('');
  paste(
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

test.each([
  ['width=1 height=1', false],
  ['width="0" height="0"', false],
  ['width="1px"', false],
  ['style="height:1px!important;width:1px!important"', false],
  ['width="600" style="WIDTH: 2px; height: .5pt"', false],
  ['width="600" height="400" style="max-height:0"', false],
  ['style="visibility:hidden"', false],
  ['style="opacity:0"', false],
  ['width=600 height=1', true],
  ['style="width:1em;height:1em"', true],
  ['width="100%" style="height:auto"', true],
  ['', true],
])('a pasted picture with %s is kept: %s', async (attributes, isKept) => {
  const { surface, onChange } = await openEditor('');
  paste(surface, `<p>Hi<img src="https://a.example/1.gif" ${attributes}></p>`);
  expect(onChange.mock.lastCall?.[0].includes('<img')).toBe(isKept);
});

const COUNTER = '<img alt="counter" src="https://a.example/1.gif">';
test.each([
  ['pasted within text', false, 1, '', `<p>Hi${COUNTER}</p>`],
  ['pasted in its own line', false, 1, '', COUNTER],
  ['pasted and larger', true, 9, '', COUNTER],
  ['stored in the mail', true, 1, `<p>Hi${COUNTER}</p>`, '<p>Dear Ann</p>'],
])('a loaded picture without a stated size, %s, is kept: %s', async (_, isKept, size, mail, pasted) => {
  const { surface, onChange } = await openEditor(mail);
  paste(surface, pasted);
  const picture = await screen.findByAltText('counter');
  const natural = { value: size };
  // The page can have stretched the picture.
  Object.defineProperties(picture, { naturalWidth: natural, naturalHeight: natural, width: { value: 300 } });
  fireEvent.load(picture);
  expect(onChange.mock.lastCall?.[0].includes('<img')).toBe(isKept);
});

test('comments of Word documents are not pasted', async () => {
  const { surface, onChange } = await openEditor('');
  paste(
    surface,
    `<p class=MsoNormal>We offer <a style='mso-comment-reference:U_1'>5.20</a><span class=MsoCommentReference><span style='font-size:8.0pt'><![if !supportAnnotations]><a class=msocomanchor href="#_msocom_1">[U1]</a><![endif]><span style='mso-special-character:comment'>&nbsp;</span></span></span> USD</p><div style='mso-element:comment-list'><![if !supportAnnotations]><hr class=msocomoff><![endif]><div style='mso-element:comment'><p class=MsoCommentText>cost is 4.10</p></div></div>`,
  );
  expect(onChange).toHaveBeenLastCalledWith('<p>We offer 5.20 USD</p>');
});

const wordItem = (level: number, marker: string, text: string) =>
  `<p class=MsoListParagraph style='mso-list:l0 level${level} lfo1'><![if !supportLists]><span style='font-family:Wingdings;mso-list:\nIgnore'>${marker}<span>&nbsp; </span></span><![endif]>${text}</p>`;

test('a list pasted from Word becomes a list, without letters for its bullets', async () => {
  const { surface, onChange } = await openEditor('');
  const html = `<p>Offer <span style='font-family:Wingdings'>J</span></p>${wordItem(1, 'l', '5W')}${wordItem(2, 'n', 'white')}${wordItem(1, 'l', '7W')}<p>Terms</p>${wordItem(1, '3.', 'FOB')}`;
  paste(surface, html);
  expect(onChange).toHaveBeenLastCalledWith(
    '<p>Offer 🙂</p><ul><li>5W<ul><li>white</li></ul></li><li>7W</li></ul><p>Terms</p><ol start="3"><li>FOB</li></ol>',
  );
});

test('a pasted screenshot is uploaded, and the caret is behind it', async () => {
  const onPickImage = vi.fn(async () => 'https://a.io/shot.png');
  const { surface, editor, onChange } = await openEditor('<p>See</p>', { onPickImage });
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
  const { surface, onChange } = await openEditor('', { onPickImage });
  const html =
    '<p>New</p><img src="data:image/png;base64,iVBORw0K"><p>and</p><img src="data:image/gif;base64,R0lGOD=="><img src="cid:a@b"><p>Bye</p>';
  paste(surface, html);
  await waitFor(() =>
    expect(onChange.mock.lastCall?.[0]).toMatch(
      /^<p>New<\/p><p><img src="https:\/\/a.io\/1.png"[^>]*><\/p><p>and<\/p><p>Bye<\/p>$/,
    ),
  );
  expect(onPickImage).toHaveBeenCalledTimes(2);
});

test('pasting text or undoing does not remove embedded images of the mail', async () => {
  const { surface, editor, onChange } = await openEditor(
    '<p>Hi</p><p>Lin <img src="data:image/png;base64,iVBORw0K"></p>',
    { onPickImage: async () => null },
  );
  const expectPicture = async () => {
    await act(async () => new Promise((done) => setTimeout(done)));
    expect(onChange.mock.lastCall?.[0]).toContain('data:image/png');
  };
  paste(surface, 'Dear ', 'text/plain');
  await expectPicture();
  const end = editor.state.doc.content.size - 1;
  act(() => void editor.commands.deleteRange({ from: end - 1, to: end }));
  expect(onChange.mock.lastCall?.[0]).not.toContain('<img');
  act(() => void editor.commands.undo());
  await expectPicture();
});

test('all pasted files are inserted in their order', async () => {
  const onPickImage = vi.fn(async (file?: File) => `https://a.io/${file?.name}`);
  const { surface, onChange } = await openEditor('<p></p>', { onPickImage });
  const files = ['1.png', '2.png'].map((name) => new File(['x'], name, { type: 'image/png' }));
  fireEvent.paste(surface, { clipboardData: { files, types: ['Files'], getData: () => '' } });
  await waitFor(() => expect(onChange).toHaveBeenCalled());
  expect(onChange.mock.lastCall?.[0]).toMatch(
    /^<p><img src="[^"]*1.png"[^>]*><\/p><p><img src="[^"]*2.png"[^>]*><\/p>$/,
  );
});

test('a pasted image cannot bring a link that runs code into a signature', async () => {
  const { surface, onChange } = await openEditor('', SIGNATURE_EDITOR_PROPS);
  const image = '<img src="https://a.io/x.png">';
  const layout = `<div data-sig-layout="1" imagesrc="https://a.io/x.png" imagehref="javascript:go()"><p>Lin</p></div>`;
  paste(surface, `<a href="javascript:go()">${image}</a><a href="https://a.io">${image}</a>${layout}`);
  expect(onChange.mock.lastCall?.[0].match(/ href="[^"]*"/g)).toEqual([' href="https://a.io"']);
});

test('a copied signature keeps its logo, as an image address in mails and unchanged in signatures', async () => {
  const logo = 'sigimg:public-resource/u/logo.png';
  const first = await openEditor('', SIGNATURE_EDITOR_PROPS);
  const text = { type: 'paragraph', content: [{ type: 'text', text: 'Lin  Li' }] };
  const layout = { type: 'signatureLayout', attrs: { imageSrc: logo }, content: [text] };
  const row = '<tr><td><span style="color: #c00">Sales<br>Ningbo</span></td></tr>';
  const coloured = { type: 'signatureRaw', attrs: { row } };
  const rows = [layout, { type: 'paragraph' }, coloured];
  act(() => void first.editor.chain().setContent(rows).selectAll().run());
  const stored = first.onChange.mock.lastCall?.[0];
  // The selection starts at the logo, where the browser would copy the rendered elements.
  const cell = (await screen.findByRole('button', { name: '换 logo' })).closest('table') as HTMLElement;
  Object.defineProperty(cell, 'isContentEditable', { value: true });
  const setData = vi.fn();
  fireEvent.copy(cell, { clipboardData: { setData, clearData: vi.fn() } });
  const copied = setData.mock.calls.find(([type]) => type === 'text/html')?.[1];
  cleanup();

  const mail = await openEditor('');
  paste(mail.surface, copied);
  expect(mail.onChange.mock.lastCall?.[0]).toMatch(
    /^<p><img src="http[^"]+\/public\/public-resource\/u\/logo.png"[^>]*><\/p><p>Lin&nbsp; Li<\/p><p>Sales<br>Ningbo<\/p>/,
  );
  cleanup();
  const second = await openEditor('', SIGNATURE_EDITOR_PROPS);
  paste(second.surface, copied);
  expect(second.onChange.mock.lastCall?.[0]).toBe(stored);
});

test('an uploaded image is inserted where it was pasted, even if the text was edited meanwhile', async () => {
  let finishUpload: ((src: string) => void) | undefined;
  const onPickImage = () => new Promise<string>((resolve) => (finishUpload = resolve));
  const { surface, editor, onChange } = await openEditor('<p>See</p><p>Best regards</p>', { onPickImage });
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
