import { expect, test, vi } from 'vitest';
import { StreamReader, type StreamRequest } from './stream-reader';

/** Returns what the reader reports for a response that arrives in these pieces. */
async function read(request: Partial<StreamRequest>, pieces: Uint8Array[]) {
  const fetching = vi.spyOn(globalThis, 'fetch').mockResolvedValue(
    new Response(
      new ReadableStream({
        start(answer) {
          for (const piece of pieces) answer.enqueue(piece);
          answer.close();
        },
      }),
    ),
  );
  const reports: string[] = [];
  const reader = new StreamReader(
    { url: 'http://service.test/events', headers: {}, ...request },
    {
      open: () => reports.push('open'),
      message: (data) => reports.push(data),
      comment: () => reports.push('comment'),
      error: (status, text) => reports.push(`${status} ${text}`),
      exception: (message) => reports.push(message),
      end: () => reports.push('end'),
    },
  );
  await vi.waitFor(() => expect(reports).toContain('end'));
  reader.close();
  return { reports, method: fetching.mock.lastCall?.[1]?.method };
}

test.each([
  ['GET', 'without', {}],
  ['POST', 'with', { body: '{}' }],
])('sends a %s request %s a body', async (method, _, request) =>
  expect(await read(request, [])).toEqual({ reports: ['open', 'end'], method }),
);

test('reports events and comments that arrive byte by byte, but no event that is cut off', async () => {
  const bytes = new TextEncoder().encode(': ping\n\nevent: named\ndata: 报价\n\ndata: half');
  const { reports } = await read(
    {},
    Array.from(bytes, (byte) => Uint8Array.of(byte)),
  );
  expect(reports).toEqual(['open', 'comment', '报价', 'end']);
});
