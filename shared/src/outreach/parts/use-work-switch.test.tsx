import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useWorkSwitch } from './use-work-switch';

it('applies the confirmed change, even if the assistant was paused elsewhere meanwhile', async () => {
  const toggle = vi.fn<(enabled: boolean) => Promise<boolean>>().mockResolvedValue(true);
  function Switch({ enabled }: { enabled: boolean }) {
    const { openDialog, dialog } = useWorkSwitch({ enabled, toggle });
    return (
      <>
        <button onClick={openDialog}>切换</button>
        {dialog}
      </>
    );
  }
  const { rerender } = render(<Switch enabled />);
  fireEvent.click(screen.getByText('切换'));
  rerender(<Switch enabled={false} />);
  fireEvent.click(screen.getByText('确认暂停'));
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(toggle).toHaveBeenCalledExactlyOnceWith(false);
});
