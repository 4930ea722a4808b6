import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import type { CommitRow } from '../../rows/row';
import { MessageRow } from './MessageRow';

const changes = { files: [{ path: '/wiki/a.md', displayName: '产品', diff: '-旧\n+新\n' }] };
const row: CommitRow = {
  kind: 'commit',
  key: 'commit-1',
  turn: 1,
  status: 'failed',
  text: '保存没有通过检查',
  detail: null,
  advice: '保存问题在 /wiki/b.md，请到那一页继续修改',
  action: 'fix',
  changes,
  revisionId: null,
  pageCount: 1,
};
const onCommitAction = vi.fn();
const show = (more: Partial<CommitRow>) =>
  render(
    <MessageRow
      row={{ ...row, ...more }}
      hasName={false}
      isAnswering={false}
      readOnly={false}
      onAnswer={vi.fn()}
      onCommitAction={onCommitAction}
    />,
  );

test('shows unsaved changes as not saved, with an action to continue', async () => {
  show({});
  expect(screen.queryByText('已生效')).toBeNull();
  screen.getByText(/请到那一页继续修改/);
  await userEvent.click(screen.getByRole('button', { name: '继续修改' }));
  expect(onCommitAction).toHaveBeenCalledWith('fix');
});

test('shows the changes of a saved revision, and how many pages it does not list', async () => {
  show({ status: 'committed', text: '已保存到知识库', advice: null, action: null, pageCount: 3 });
  screen.getByText('本次共处理 3 个页面，当前记录仅能展示 1 个文件的内容变化。');
  await userEvent.click(screen.getByRole('button', { name: '展开产品的内容变化' }));
  expect(screen.getByText('修改后').parentElement?.textContent).toBe('修改后新');
});
