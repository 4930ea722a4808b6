import { render, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Formula } from './Formula';

let canFetchCode = false;
vi.mock(import('katex'), async (fetchCode) => {
  if (!canFetchCode) throw new TypeError('Failed to fetch dynamically imported module');
  return fetchCode();
});

test('renders a formula later if KaTeX could not be loaded at first', async () => {
  const missed = vi.spyOn(console, 'error').mockReturnValue();
  const { container } = render(<Formula tex="x^2" display={false} />);
  await waitFor(() => expect(missed).toHaveBeenCalled());
  expect(container.textContent).toBe('x^2');
  canFetchCode = true;
  await waitFor(() => expect(container.querySelector('.katex')).not.toBeNull());
});
