import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { testService } from '../../../../../service/testing';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import KnowledgeBasePage from '../../page/KnowledgeBasePage';
import { openKb } from '../../view/navigate';
import { EditPanel } from './EditPanel';

const service = testService();
const PAGE = '/wiki/常见问题.md';

/** By default as "expired", whose pages have not been edited in a conversation yet. */
async function open(as: Parameters<typeof service.signIn>[0] = 'expired') {
  service.signIn(as);
  startRouter(`/knowledge-base/wiki?path=${encodeURIComponent(PAGE)}`);
  render(
    <>
      <KnowledgeBasePage />
      <ToastComponent />
    </>,
    { wrapper: ClientStores },
  );
  await waitFor(() => expect(document.querySelector('#article-body')).not.toBeNull());
}
const field = () => screen.findByRole('textbox', { name: '修改需求' });

const actions = () => screen.queryByRole('toolbar', { name: '引用选中内容' });
/** Selects a text until its actions appear: their code is only loaded when the page is idle. */
async function select(element: Element | null | undefined) {
  getSelection()?.selectAllChildren(element!);
  await waitFor(() => {
    fireEvent.pointerUp(document.body);
    expect(actions()).not.toBeNull();
  });
}

const passages = () => [...document.querySelectorAll('#article-body :is(h2, p)')];
const marked = () => [...document.querySelectorAll('mark')].map((mark) => mark.textContent).join('');
beforeAll(() => {
  Range.prototype.getBoundingClientRect = () => new DOMRect(100, 100, 100, 20);
});

test('accepts three quotes, refuses a fourth, and removes the highlight of a removed quote', async () => {
  await open();
  await press('和澜策一起改');
  await field();
  const [first, second, third] = passages().map(({ textContent }) => textContent);
  for (const index of [0, 1, 2, 3]) {
    await select(passages()[index]);
    await press('引用到对话');
  }
  await screen.findByText('一次最多引用 3 段');
  expect(marked()).toBe(`${first}${second}${third}`);
  await user.click(screen.getAllByRole('button', { name: '删除这条引用' })[1]!);
  expect(marked()).toBe(`${first}${third}`);
});

test('an example replaces another one, but not what the user has typed', async () => {
  await open();
  await press('和澜策一起改');
  await user.type(await field(), '补一句质保');
  await press('把这一页的简介改成两段。');
  await press('把第二章改成三句话。');
  expect(await field()).toHaveProperty('value', '把第二章改成三句话。\n补一句质保');
});

/** Renders the closed panel without its page. */
function renderPanel(article: HTMLElement | null, refresh = vi.fn()): void {
  const unused = vi.fn();
  render(
    <EditPanel
      target={{ role: 'wiki', pagePath: PAGE, pageLabel: PAGE }}
      page={{ article: () => article, scroller: () => null, refresh }}
      open={false}
      writesDisabled={false}
      readOnly={false}
      onOpen={unused}
      onClose={unused}
      onUnavailable={unused}
      onToast={unused}
    />,
    { wrapper: ClientStores },
  );
}

test('offers text that was selected before the code for editing was loaded', async () => {
  const article = document.createElement('article');
  article.dataset['page'] = PAGE;
  article.textContent = '起订量是 500 件。';
  document.body.append(article);
  getSelection()?.selectAllChildren(article);
  renderPanel(article);
  await waitFor(() => expect(actions()).not.toBeNull());
  article.remove();
});

test('reloads a page of the wiki when a document was published, since both may have changed', async () => {
  const refresh = vi.fn();
  renderPanel(null, refresh);
  emitCrossPlatformEvent('kb-edit:published', { role: 'company_profile' });
  await waitFor(() => expect(refresh).toHaveBeenCalledOnce());
});

test('offers the selected text again after the size of the window has changed and scrolled the page', async () => {
  await open();
  await select(document.querySelector('#article-body p'));
  // Only scrolling some time after the selection hides its actions.
  const later = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  await waitFor(() => {
    fireEvent.scroll(document.body);
    expect(actions()).toBeNull();
  });
  later.mockRestore();
  fireEvent(window, new Event('resize'));
  fireEvent.scroll(document.body);
  await waitFor(() => expect(actions()).not.toBeNull());
});

test('submits all answers together and once, and keeps them while another page is open', async () => {
  await open();
  await press('和澜策一起改');
  await user.type(await field(), '改短，先问我{Enter}');
  await waitFor(() => expect(service.sent('POST /kb/edit/prompt')).toHaveLength(1));
  act(() => service.clock.advance(2000));
  const send = await screen.findByRole('button', { name: '提交回答' });
  await user.click(screen.getByRole('radio', { name: /两三句话/ }));
  await user.click(screen.getByRole('radio', { name: /一句话/ }));
  expect(send).toHaveProperty('disabled', true);
  await user.type(screen.getByRole('textbox', { name: /哪些内容/ }), ' 价格 ');
  await press('企业档案');
  await press(/^常见问题/);
  await press('和澜策一起改');
  await user.dblClick(await screen.findByRole('button', { name: '提交回答' }));
  await screen.findByText('已回答');
  expect(service.sent('POST /kb/edit/answer')).toMatchObject([
    {
      answers: [
        { id: 'length', selected: ['一句话'] },
        { id: 'keep', selected: [], custom: '价格' },
      ],
    },
  ]);
});

test('keeps the typed answer of a closed question readable', async () => {
  await open();
  await press('和澜策一起改');
  await user.type(await field(), '改短，先问我{Enter}');
  await waitFor(() => expect(service.sent('POST /kb/edit/prompt')).toHaveLength(1));
  act(() => service.clock.advance(2000));
  const answer = await screen.findByRole('textbox', { name: /哪些内容/ });
  await user.type(answer, '交期和质保');
  act(() => service.clock.advance(130_000));
  await screen.findByText('超时没有回答，这条提问已关闭');
  expect(answer).toMatchObject({ value: '交期和质保', readOnly: true });
});

test('hides the edit button if the service does not offer editing', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 403, code: 'edit_disabled' });
  await open();
  await press('和澜策一起改');
  await screen.findByText('修改功能暂时不可用');
  await waitFor(() => expect(screen.queryByRole('button', { name: '和澜策一起改' })).toBeNull());
});

test('a conversation that cannot be loaded does not look like a new one', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 403, times: 1 });
  await open();
  await press('和澜策一起改');
  const retry = await screen.findByRole('button', { name: '重试' });
  expect(screen.queryByText(/^告诉澜策你想改哪里/)).toBeNull();
  await user.click(retry);
  await screen.findByText(/^告诉澜策你想改哪里/);
});

test('offers no editing for images', async () => {
  await open('complete');
  await screen.findByRole('button', { name: '和澜策一起改' });
  act(() => openKb({ view: 'wiki', pagePath: '/src/landeng.example/images/ld-210.png' }));
  await screen.findByRole('heading', { name: 'ld-210.png' });
  expect(screen.queryByRole('button', { name: '和澜策一起改' })).toBeNull();
});

test('a new conversation that starts late does not take the focus', async () => {
  await open();
  await press('和澜策一起改');
  await field();
  const before = service.sent('POST /kb/edit/session/start').length;
  const start = service.hold('POST /kb/edit/session/start');
  await press('新对话');
  const search = screen.getByRole('textbox', { name: '搜索档案' });
  await user.type(search, '起订量');
  start();
  await waitFor(() => expect(service.sent('POST /kb/edit/session/start')).toHaveLength(before + 1));
  await act(() => new Promise((done) => setTimeout(done, 400)));
  expect(document.activeElement).toBe(search);
});
