import { fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { buildFallbackUrls, ensureExternalUrlScheme, shouldConfirmExternalUrl } from './address';
import { useOpenExternalUrl } from './context';
import { ExternalLinkConfirmProvider } from './ExternalLinkConfirmProvider';

vi.mock('@/core/settings', () => ({ getEnvVar: () => 'www.own.com' }));
const opened = vi.fn<(url: string) => null>(() => null);
beforeEach(() => void vi.stubGlobal('open', opened));
afterEach(() => {
  opened.mockClear();
});

it.each([
  ['  ', ''],
  ['acme.com/de', 'https://acme.com/de'],
  ['//acme.com', 'https://acme.com'],
  ['HTTP://acme.com', 'HTTP://acme.com'],
  ['http:\\\\www.acme.com/a', 'http://www.acme.com/a'],
  ['https:acme.com', 'https://acme.com'],
  ['http//acme.com', 'http://acme.com'],
  ['https.acme.com', 'https://https.acme.com'],
  ['javascript:alert(1)', 'javascript:alert(1)'],
  ['./terms', './terms'],
])('completes %j to %j', (value, address) => expect(ensureExternalUrlScheme(value)).toBe(address));

it.each([
  ['https://own.com', false],
  ['https://APP.Own.com:8443/a?b', false],
  ['tel:+4940123', false],
  ['mailto:john@own.com', true],
  ['https://own.com.evil.example', true],
  ['https://evil.example/own.com', true],
  ['https://notown.com', true],
  // Addresses whose real host differs from the one they seem to name.
  ['https://www.own.com:x@evil.example/', true],
  ['https://own.com@evil.example', true],
  ['https://evil.example\\@own.com', true],
  ['https://evil.example\\.own.com', true],
  ['https://own.com\t.evil.example', true],
])('needs a confirmation for %j: %j', (url, expected) =>
  expect(shouldConfirmExternalUrl(url)).toBe(expected),
);

it.each([
  ['acme.com/x', ['http://acme.com/x', 'https://www.acme.com/x', 'http://www.acme.com/x']],
  ['https://WWW.acme.com', ['http://WWW.acme.com']],
  ['http://acme.com', ['https://www.acme.com', 'http://www.acme.com']],
  ['http://www.acme.com', []],
  ['mailto:a@b.cn', []],
])('offers alternatives to %j', (url, others) => expect(buildFallbackUrls(url)).toEqual(others));

function Links({ urls }: { urls: string[] }) {
  const open = useOpenExternalUrl();
  return urls.map((url) => (
    <button key={url} type="button" onClick={() => open(url)}>
      {url}
    </button>
  ));
}
const addresses = () => opened.mock.calls.map(([url]) => url);

it('opens foreign sites only after a confirmation, and unsafe schemes never', async () => {
  const foreign = ['javascript:alert(1)', 'file:///etc/passwd', '/chat', ' '];
  render(
    <ExternalLinkConfirmProvider>
      <Links urls={['acme.com', 'own.com', ...foreign]} />
    </ExternalLinkConfirmProvider>,
  );
  for (const url of foreign)
    fireEvent.click(screen.getAllByRole('button').find((link) => link.textContent === url)!);
  expect(screen.queryByRole('dialog')).toBeNull();
  fireEvent.click(screen.getByText('own.com'));
  expect(addresses()).toEqual(['https://own.com']);

  fireEvent.click(screen.getByText('acme.com'));
  fireEvent.click(await screen.findByText('http://www.acme.com/'));
  expect(screen.getByRole('dialog', { name: '即将离开澜策AI' })).toBeTruthy();
  fireEvent.click(screen.getByText('返回上一页'));
  expect(addresses()).toEqual(['https://own.com', 'http://www.acme.com/']);

  fireEvent.click(screen.getByText('acme.com'));
  fireEvent.click(screen.getByText('继续访问'));
  expect(addresses().at(-1)).toBe('https://acme.com');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it.each([
  ['https://www.bank.com∕login.evil.example/', 'www.bank.xn--comlogin-0f7d.evil.example/'],
  ['https://аpple.com', 'xn--pple-43d.com/'], // the first letter is Cyrillic
])('shows where %j really leads, also in its alternatives', async (url, real) => {
  render(
    <ExternalLinkConfirmProvider>
      <Links urls={[url]} />
    </ExternalLinkConfirmProvider>,
  );
  fireEvent.click(screen.getByRole('button'));
  const dialog = await screen.findByRole('dialog');
  expect(dialog.textContent).toContain(`https://${real}`);
  expect(dialog.textContent).toContain(`http://${real}`);
  expect(dialog.textContent).not.toContain(url);
});
