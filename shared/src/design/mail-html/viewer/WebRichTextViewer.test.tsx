import { fireEvent, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ExternalLinkConfirmContext } from '@/design/controls/external-link';
import { HOSTILE_MAIL } from './hostile-mail';
import { WebRichTextViewer, type WebRichTextViewerProps } from './WebRichTextViewer';

function show(value: string | null, props: WebRichTextViewerProps = {}) {
  const openExternalUrl = vi.fn();
  const { container } = render(
    <ExternalLinkConfirmContext value={{ openExternalUrl }}>
      <WebRichTextViewer value={value} {...props} />
    </ExternalLinkConfirmContext>,
  );
  const box = container.firstElementChild as HTMLElement;
  return { box, mail: box.shadowRoot?.querySelector('.mail') as HTMLElement, openExternalUrl, container };
}

test.each([
  ['  ', '（无正文）'],
  [null, '（无正文）'],
  ['<p></p>', '（无正文）'],
  ['John <john@acme.com> wrote:\r\n> 1 &lt; 2', 'John <john@acme.com> wrote:\n> 1 &lt; 2'],
  ['<b>Hi</b> &amp; John <john@acme.com>', 'Hi & John <john@acme.com>'],
])('%j is shown as %j', (value, text) => {
  const { box } = show(value);
  // Lines are separated by `<br>`, which copied text preserves.
  for (const end of box.querySelectorAll('br')) end.replaceWith('\n');
  expect(box.textContent).toBe(text);
});

test('a malicious mail cannot run code or affect the page, even with sanitize={false}', () => {
  const { mail, container } = show(HOSTILE_MAIL, { sanitize: false });
  expect(
    mail.querySelector('script,style,iframe,svg,math,form,input,[onerror],[popover],[popovertarget]'),
  ).toBeNull();
  expect(mail.querySelector('a')?.hasAttribute('href')).toBe(false);
  expect(mail.textContent).toContain('honest reader');
  expect(container.querySelector('#cover')).toBeNull();
  expect('hacked' in window).toBe(false);
});

test('links open externally and never navigate the client', () => {
  const { mail, openExternalUrl } = show(
    '<p><a href="https://a.io/?x=1"><b>go</b></a><map><area href="https://b.io"></map></p>',
  );
  expect(fireEvent.click(mail.querySelector('b') as Element)).toBe(false);
  expect(fireEvent.click(mail.querySelector('area') as Element)).toBe(false);
  expect(
    fireEvent(
      mail.querySelector('a') as Element,
      new MouseEvent('auxclick', { bubbles: true, cancelable: true, button: 1 }),
    ),
  ).toBe(false);
  expect(openExternalUrl.mock.calls).toEqual([
    ['https://a.io/?x=1'],
    ['https://b.io'],
    ['https://a.io/?x=1'],
  ]);
});

test('resolves stored images to their public address', () => {
  const { mail } = show(
    '<p>a</p><img alt=x src=sigimg:public-resource/u/a.png><img src="cid:1"><img src="sigimg:b">',
  );
  const sources = Array.from(mail.querySelectorAll('img'), (image) => image.getAttribute('src'));
  expect(sources[0]).toMatch(/\/storage\/v1\/object\/public\/public-resource\/u\/a\.png$/);
  // The browser would request a reference that cannot be resolved.
  expect(sources.slice(1)).toEqual(['cid:1', '']);
});

test('blocks all kinds of remote images until the user allows them', () => {
  const remoteImages = [
    '<img src="https://e.example/1.gif" width=1>',
    '<img srcset="//e.example/2.gif 2x">',
    '<table background="https://e.example/3.gif"></table>',
    '<p style="color: red; background: url(https://e.example/4.gif)">text</p>',
    String.raw`<p style="--x: \75rl(https://e.example/5.gif); background-image: var(--x)">more</p>`,
  ].join('');
  const { container, rerender } = render(<WebRichTextViewer value={remoteImages} blocksRemoteImages />);
  const mail = () => container.querySelector('.rich-text-viewer')?.shadowRoot?.querySelector('.mail');
  expect(mail()?.innerHTML).not.toContain('e.example');
  expect(mail()?.querySelector('p')?.style.color).toBe('red');
  fireEvent.click(container.querySelector('button') as Element);
  expect(mail()?.querySelector('img')?.src).toBe('https://e.example/1.gif');
  // The next mail is blocked again.
  rerender(<WebRichTextViewer value={`<p>next</p>${remoteImages}`} blocksRemoteImages />);
  expect(mail()?.innerHTML).not.toContain('e.example');
});

test('changes light text whose dark background was removed', () => {
  const mail = `<body bgcolor="#111111"><p style="color:#ffffff">lost</p><p style="color:#cc0000">red</p>
    <p style="color:#ffffff;background-color:#111111">kept</p></body>`;
  const { container } = render(<WebRichTextViewer value={mail} blocksRemoteImages />);
  const paragraphs = container.querySelector('.rich-text-viewer')?.shadowRoot?.querySelectorAll('p');
  expect(Array.from(paragraphs ?? [], ({ style }) => style.color)).toEqual([
    'rgb(31, 35, 41)',
    'rgb(204, 0, 0)',
    'rgb(255, 255, 255)',
  ]);
});
