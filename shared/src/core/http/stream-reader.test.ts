import { expect, it, vi } from 'vitest';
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

it('uses GET without a body, reports comments, and decodes characters that are split between two pieces', async () => {
  const bytes = new TextEncoder().encode(': ping\n\nevent: named\ndata: 报价\n\ndata: half');
  const middle = bytes.indexOf(0xe6) + 1;
  const { reports, method } = await read({}, [bytes.slice(0, middle), bytes.slice(middle)]);
  expect(method).toBe('GET');
  expect(reports).toEqual(['open', 'comment', '报价', 'end']);
  expect(await read({ body: '{}' }, [])).toEqual({ reports: ['open', 'end'], method: 'POST' });
});
