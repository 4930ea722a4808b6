import { act, render, screen, waitFor, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { desktopToastConfig, ToastComponent } from '@/platform/toast';
import { keepNotices, user } from '@/testing/user';
import { testService } from '../../../../../service/testing';
import { buildBlankEmailDesignerStep, buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import { ExampleSequence } from './ExampleSequence';

const service = testService({ as: 'complete' });
keepNotices();
const press = (name: string | RegExp, role = 'button') => user.click(screen.getByRole(role, { name }));
const tabs = () => screen.getAllByRole('tab').map((tab) => tab.textContent);
const secondPoint = () => screen.queryByText('给一个同类客户的真实合作场景');
const input = () => screen.getByRole<HTMLInputElement>('textbox', { name: '内容要点' });

test('switching between points and templates keeps the mails of both', async () => {
  render(<ExampleSequence hideRecommendedFlow hideSignatureEditor />);
  await press('删除第三封');
  await press(/^固定邮件模板/, 'radio');
  expect(tabs()).toEqual(['*首封开发信']);
  await press(/^AI 生成/, 'radio');
  expect(tabs()).toEqual(['*首封开发信', '第二封']);
  expect(screen.getByText('开场一句话交代身份与主营')).toBeTruthy();

  await press(/^固定邮件模板/, 'radio');
  await user.type(screen.getByRole('textbox', { name: '邮件主题' }), 'Hello');
  await press(/^AI 生成/, 'radio');
  expect(tabs()).toEqual(['*首封开发信', '第二封']);
  expect(screen.getByText('开场一句话交代身份与主营')).toBeTruthy();
  await press('删除第二封');
  await press(/^固定邮件模板/, 'radio');
  expect(screen.getByDisplayValue('Hello')).toBeTruthy();
  await press(/^AI 生成/, 'radio');
  expect(tabs()).toEqual(['*首封开发信']);
  expect(screen.getByText('开场一句话交代身份与主营')).toBeTruthy();

  await press('恢复默认配置');
  await press(/^固定邮件模板/, 'radio');
  expect(screen.getByDisplayValue('Hello')).toBeTruthy();
});

test('restores the saved mails of the other mode after a restart and keeps their edits', async () => {
  const savedMails = { authoring_mode: 'points' as const, steps: buildDefaultOutreachEmailSteps() };
  const first = [{ ...buildBlankEmailDesignerStep(1), source_template: '' }];
  render(
    <ExampleSequence
      hideRecommendedFlow
      hideSignatureEditor
      mode="template"
      initialSteps={first}
      savedMails={savedMails}
    />,
  );
  await press(/^AI 生成/, 'radio');
  expect(tabs()).toHaveLength(3);
  expect(screen.getByText('开场一句话交代身份与主营')).toBeTruthy();

  await user.type(input(), '只写三句{Enter}');
  await press(/^固定邮件模板/, 'radio');
  expect(tabs()).toHaveLength(1);
  await press(/^AI 生成/, 'radio');
  expect(screen.getByText('只写三句')).toBeTruthy();
});

test('restoring the default points keeps edited templates', async () => {
  const steps = [{ ...buildBlankEmailDesignerStep(1), content_points: [], source_template: 'Subject: Old' }];
  const savedMails = { authoring_mode: 'template' as const, steps };
  render(
    <ExampleSequence hideSignatureEditor mode="template" initialSteps={steps} savedMails={savedMails} />,
  );
  await user.type(screen.getByRole('textbox', { name: '邮件主题' }), ' offer');
  await press(/^AI 生成/, 'radio');
  await press('恢复默认配置');
  await press(/^固定邮件模板/, 'radio');
  expect(screen.getByDisplayValue('Old offer')).toBeTruthy();
});

test('deleting a mail and restoring defaults can be undone, but only in the same form', async () => {
  const { rerender } = render(<ExampleSequence key="one" hideRecommendedFlow hideSignatureEditor />);
  render(<ToastComponent config={desktopToastConfig} />);
  await press('添加邮件步骤');
  await press('恢复默认配置');
  expect(tabs()).toHaveLength(3);
  await press('撤销');
  expect(tabs()).toHaveLength(4);

  await press('第二封', 'tab');
  await press('删除第二封');
  expect(secondPoint()).toBeNull();
  await user.type(input(), '只写三句{Tab}');
  await press('撤销');
  expect(secondPoint()).toBeTruthy();
  expect(tabs()).toHaveLength(4);
  // Later edits stay.
  await press('首封开发信', 'tab');
  expect(screen.getByText('只写三句')).toBeTruthy();

  await press('删除第三封');
  rerender(<ExampleSequence key="other" hideRecommendedFlow hideSignatureEditor />);
  await press('添加邮件步骤');
  await press('撤销');
  expect(tabs()).toHaveLength(4);
});

test('a double click deletes only one mail', async () => {
  render(<ExampleSequence hideRecommendedFlow hideSignatureEditor />);
  await user.dblClick(screen.getByRole('button', { name: '删除第二封' }));
  expect(tabs()).toHaveLength(2);
});

test('keeps uncommitted input while another mail is selected, and adds it on blur', async () => {
  render(<ExampleSequence hideRecommendedFlow hideSignatureEditor />);
  await user.type(input(), '给一个低门槛的下一步{Enter}');
  await press('第二封', 'tab');
  expect(input().value).toBe('');
  await press('首封开发信', 'tab');
  expect(input().value).toBe('给一个低门槛的下一步');
  await user.click(screen.getAllByRole('button', { name: '添加' })[0]!);
  expect(screen.getAllByText('给一个低门槛的下一步')).toHaveLength(1);

  // Leaving the field adds the text, so that a save includes it.
  await user.type(input(), '只写三句');
  act(() => input().blur());
  expect(screen.getByText('只写三句')).toBeTruthy();
  expect(input().value).toBe('');

  await press('第二封', 'tab');
  await press('删除第二封');
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('*首封开发信');
});

test('pasting several lines adds a point for each and keeps the current input', async () => {
  render(<ExampleSequence hideRecommendedFlow hideSignatureEditor />);
  await user.type(input(), '半句');
  await user.paste('免费样品\r\n\r\n 交期 30 天\r\n免费样品');
  expect(screen.getAllByText('免费样品')).toHaveLength(1);
  expect(screen.getByText('交期 30 天')).toBeTruthy();
  await user.paste('话');
  expect(input().value).toBe('半句话');
});

test("changing the subject keeps an older template's text unchanged", async () => {
  const [step] = buildDefaultOutreachEmailSteps();
  const changed = vi.fn<(steps: { source_template?: string }[]) => void>();
  const old = { ...step!, source_template: 'Subject: A\n\nDear <a@b.com>,\n\nline\nnext' };
  render(<ExampleSequence mode="template" initialSteps={[old]} onChangeSteps={changed} />);
  await user.type(screen.getByRole('textbox', { name: '邮件主题' }), 'B');
  expect(changed.mock.lastCall?.[0][0]?.source_template).toBe('Subject: AB\n\nDear <a@b.com>,\n\nline\nnext');
});

test('ignores a preview for a mail that is no longer selected', async () => {
  render(<ExampleSequence hideRecommendedFlow hideSignatureEditor />);
  await user.type(input(), '只写三句');
  await press('生成预览');
  await screen.findByText('示例买家：Nordwind Handels GmbH（Jonas Reimann）');
  await press('换一封');
  await waitFor(() =>
    expect(screen.getByRole<HTMLButtonElement>('button', { name: '换一封' }).disabled).toBe(false),
  );
  await press('收起预览');
  await press('查看 AI 预览');
  await press('换一封');
  // Selects another mail before the response arrives.
  await press('第二封', 'tab');
  await screen.findByRole('button', { name: '生成预览' });
  expect(screen.queryByText(/^示例买家/)).toBeNull();
  await press('生成预览');
  const panel = within(await screen.findByRole('complementary'));
  expect(panel.getByText(/^Subject: A quotation for/)).toBeTruthy();
  const requests = service.sent('POST /agents/linkedin_outreach/email-preview');
  expect(requests).toMatchObject([
    // Includes the text that has not been added yet.
    { variant: 0, email_kind: 'first', step: { content_points: expect.arrayContaining(['只写三句']) } },
    { variant: 1 },
    { variant: 2 },
    { variant: 0, email_kind: 'follow_up', targeting_mode: 'fixed' },
  ]);
});
