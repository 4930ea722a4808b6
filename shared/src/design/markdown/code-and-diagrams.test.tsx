import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ExternalLinkConfirmContext } from '@/design/controls/external-link';
import { toPortableMarkdown } from './portable-markdown';
import { MermaidDiagram } from './MermaidDiagram';
import { StreamMarkdownWrapper } from './StreamMarkdownWrapper';

const renderMermaid = vi.hoisted(() => vi.fn<(id: string, text: string) => Promise<{ svg: string }>>());
vi.mock('mermaid', () => ({ default: { initialize: vi.fn(), render: renderMermaid } }));

const diagram = (content: string, deferRender = false) => (
  <MermaidDiagram content={content} isVerySmallScreen={false} deferRender={deferRender} />
);

const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  renderMermaid.mockReset().mockImplementation(async (id, text) => {
    if (!text.includes('错')) return { svg: `<svg><text>${text}</text></svg>` };
    document.body.insertAdjacentHTML('beforeend', `<div id="d${id}">Syntax error</div>`);
    throw new Error('Syntax error');
  });
});
afterEach(() => {
  document.body.replaceChildren();
});

test('the copy button confirms only a successful copy', async () => {
  const writeText = vi.fn().mockRejectedValueOnce(new Error('refused')).mockResolvedValue(undefined);
  Object.defineProperty(navigator, 'clipboard', { value: { writeText }, configurable: true });
  render(<StreamMarkdownWrapper content={'```text\na\n\n```\n'} isVerySmallScreen={false} />);
  const button = screen.getByRole('button', { name: '复制' });
  fireEvent.click(button);
  await wait(0);
  expect(button.textContent).toBe('复制');
  fireEvent.click(button);
  await wait(0);
  expect(writeText).toHaveBeenLastCalledWith('a\n');
  expect(button.textContent).toBe('已复制');
  await wait(1500);
  expect(button.textContent).toBe('复制');
});

test('an invalid diagram is exported as its source', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const wrong = '```mermaid\n错\n```';
  expect(await toPortableMarkdown(wrong)).toBe(wrong);
});

test('a diagram renders when the text is complete, and keeps its last valid drawing', async () => {
  const screens = document.body.appendChild(document.createElement('div'));
  screens.id = 'dialogs';
  screens.textContent = 'Syntax error';
  const { container, rerender } = render(diagram('A', true));
  await wait(400);
  expect(container.textContent).toContain('图表生成中...');
  expect(renderMermaid).not.toHaveBeenCalled();

  rerender(diagram('A'));
  await wait(400);
  expect(container.querySelector('svg')?.textContent).toBe('A');
  rerender(diagram('错'));
  await wait(400);
  expect(container.querySelector('svg')?.textContent).toBe('A');
  // Mermaid's temporary element is removed, but no other element with a similar id.
  expect(document.querySelectorAll('[id^=dmermaid]')).toHaveLength(0);
  expect(screens.isConnected).toBe(true);
});

test('a diagram that is invalid with ASCII punctuation is rendered unchanged', async () => {
  renderMermaid.mockImplementation(async (_, text) => {
    if (text.includes('(')) throw new Error('unexpected bracket');
    return { svg: '<svg></svg>' };
  });
  const { container } = render(<MermaidDiagram content="A[泵（大）]" isVerySmallScreen={false} />);
  await wait(400);
  expect(container.querySelector('svg')).not.toBeNull();
  fireEvent.click(screen.getByRole('button', { name: '源代码' }));
  expect(container.textContent).toContain('A[泵(大)]');
});

test('shows a message for an invalid diagram', async () => {
  const { container } = render(<MermaidDiagram content="错" isVerySmallScreen={false} />);
  await wait(400);
  expect(container.textContent).toContain('图表暂无法显示');
});

test('renders a diagram later if mermaid could not be loaded at first', async () => {
  renderMermaid.mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
  const { container } = render(diagram('A'));
  await wait(400);
  expect(container.textContent).toContain('图表暂无法显示');
  await wait(3000);
  expect(container.querySelector('svg')?.textContent).toBe('A');
});

test('links in a diagram need a confirmation, with the left and the middle button', async () => {
  renderMermaid.mockResolvedValue({ svg: '<svg><a href="https://a.example"><text>A</text></a></svg>' });
  const openExternalUrl = vi.fn();
  const { container } = render(
    <ExternalLinkConfirmContext value={{ openExternalUrl }}>{diagram('A')}</ExternalLinkConfirmContext>,
  );
  await wait(400);
  const press = (name: string, button: number) =>
    fireEvent(
      container.querySelector('svg text') as Element,
      new MouseEvent(name, { bubbles: true, cancelable: true, button }),
    );
  expect([press('click', 0), press('auxclick', 1), press('auxclick', 2)]).toEqual([false, false, true]);
  expect(openExternalUrl.mock.calls).toEqual([['https://a.example'], ['https://a.example']]);
});
