// @ts-check
import { createServer } from 'node:http';

/**
 * Upper limit of the text frames: 60 with a pause of 50 ms after each take about 3 seconds,
 * however long the text is.
 */
const PIECES = 60;
const PAUSE_MS = 50;

/** Streams a text as the service streams an answer; returns the address that accepts the question. @param {string} text @returns {Promise<string>} */
export async function serveAnswer(text) {
  // Rounded up, so that the limit holds: 100,000 characters give pieces of 1667 and 60 frames, 61
  // characters give pieces of 2 and 31 frames.
  const size = Math.ceil(text.length / PIECES);
  /** @param {import('node:http').ServerResponse} response */
  const answer = async (response) => {
    response.writeHead(200, { 'content-type': 'text/event-stream' });
    const now = new Date().toISOString();
    const message = {
      id: 900_002,
      chat_id: 101,
      created_at: now,
      type: 'SYSTEM',
      message: '',
      isGenerating: true,
    };
    const frames = [
      {
        type: 'query_message',
        v: { ...message, id: 900_001, type: 'USER', message: 'a', isGenerating: false },
      },
      { type: 'response_message', v: message },
      ...Array.from({ length: Math.ceil(text.length / size) }, (_, index) => ({
        type: 'f',
        mid: message.id,
        v: text.slice(index * size, (index + 1) * size),
      })),
      { done: true, mid: message.id },
      { close: true },
    ];
    for (const [index, frame] of frames.entries()) {
      // JSON escapes line breaks in the text, so a frame stays on one data line and only the blank
      // line ends it. Halves of an emoji cut between two pieces are escaped too and survive UTF-8.
      response.write(`id: ${Date.now()}-${index}\ndata: ${JSON.stringify(frame)}\n\n`);
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
    response.end();
    // Each server gives one answer, so every call needs a new address.
    server.close();
  };
  const server = createServer((request, response) => {
    request.resume();
    void answer(response);
  });
  // Port 0 takes any free port, so parallel runs do not collide; the port is known only once the
  // server listens.
  await new Promise((resolve) => server.listen(0, '127.0.0.1', () => resolve(undefined)));
  const address = /** @type {import('node:net').AddressInfo} */ (server.address());
  return `http://127.0.0.1:${address.port}/`;
}
