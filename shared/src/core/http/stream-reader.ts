import { createParser } from 'eventsource-parser';

export interface StreamRequest {
  url: string;
  headers: Record<string, string>;
  /** Sent by POST. Without a body the request is a GET. */
  body?: string;
}
interface StreamReports {
  open(): void;
  /** Reports an event. `eventId` and `name` are undefined if the event has none. */
  message(data: string, eventId: string | undefined, name: string | undefined): void;
  /** Reports a comment line, which the service sends to keep the connection alive. */
  comment?(): void;
  /** Reports an error response, or a failed connection (status 0). */
  error(status: number, text: string): void;
  /** Reports a request that could not be created. */
  exception(message: string): void;
  /** Reports the end of the response, even if it is incomplete. */
  end(): void;
}

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** Reads a response as an event stream. Never reconnects, and reports nothing after `close`. */
export class StreamReader {
  readonly #abort = new AbortController();
  /** The time at which the last bytes arrived, including keep-alive comments. */
  #lastDataAt = Date.now();

  constructor(
    request: StreamRequest,
    private readonly reports: StreamReports,
  ) {
    void this.#run(request);
  }

  close(): void {
    this.#abort.abort();
  }

  /**
   * Milliseconds since the last data. Uses the clock, because timers stop while the computer sleeps. The
   * clock may have been set back, hence the absolute value.
   */
  get silence(): number {
    return Math.abs(Date.now() - this.#lastDataAt);
  }

  resetSilence(): void {
    this.#lastDataAt = Date.now();
  }

  get #closed(): boolean {
    return this.#abort.signal.aborted;
  }

  async #run({ url, headers, body }: StreamRequest): Promise<void> {
    const { signal } = this.#abort;
    const init = { method: body === undefined ? 'GET' : 'POST', headers, body: body ?? null, signal };
    let address: string;
    try {
      // Created only to detect an invalid request, which `fetch` would report like a broken connection.
      address = new Request(url, init).url;
    } catch (error) {
      // Reports asynchronously, after the caller has received the reader.
      await Promise.resolve();
      if (!this.#closed) this.reports.exception(messageOf(error));
      return;
    }
    try {
      const response = await fetch(address, init);
      this.resetSilence();
      if (!response.ok) {
        const text = await response.text();
        if (!this.#closed) this.reports.error(response.status, text);
        return;
      }
      if (this.#closed) return;
      this.reports.open();
      await this.#read(response);
      if (!this.#closed) this.reports.end();
    } catch (error) {
      if (!this.#closed) this.reports.error(0, messageOf(error));
    }
  }

  async #read(response: Response): Promise<void> {
    const parser = createParser({
      onEvent: ({ event, data, id }) => {
        if (!this.#closed) this.reports.message(data, id || undefined, event || undefined);
      },
      onComment: () => {
        if (!this.#closed) this.reports.comment?.();
      },
    });
    if (!response.body) return;
    const reader = response.body.getReader();
    const decoder = new TextDecoder();
    while (!this.#closed) {
      const { done, value } = await reader.read();
      if (done) break;
      this.resetSilence();
      parser.feed(decoder.decode(value, { stream: true }));
    }
  }
}
