import { render } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { ActionMenu } from './ActionMenu';

test('Enter runs the first action of a menu that the context-menu key has opened', async () => {
  const run = vi.fn();
  const actions = [{ label: '编辑名称', run }];
  render(
    <ActionMenu name="对话操作" {...{ actions }} open onOpenChange={vi.fn()} placement="bottom" width={100}>
      {() => <i />}
    </ActionMenu>,
  );
  await userEvent.keyboard('{Enter}');
  expect(run).toHaveBeenCalledOnce();
});
