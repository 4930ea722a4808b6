import { createParser } from 'eventsource-parser';

export interface StreamRequest {
  url: string;
  headers: Record<string, string>;
  /** Sent by POST; without one the stream is asked for by GET. */
  body?: string;
}
export interface StreamReports {
  open(): void;
  /** One event; `eventId` only when the event carries one of its own. */
  message(data: string, eventId: string | undefined): void;
  /** A comment line: the service says that it is still there. */
  comment?(): void;
  /** The service refused (its status and answer), or the connection failed (status 0). */
  error(status: number, text: string): void;
  /** The request could not be made at all. */
  exception(message: string): void;
  /** The answer ended, whether or not everything had been said. */
  end(): void;
}

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** Reads one answer as an event stream. It never reconnects; after `close` it reports nothing. */
export class StreamReader {
  readonly #abort = new AbortController();
  /** When the last bytes arrived, be it only a sign of life. */
  #heardAt = Date.now();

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
   * Milliseconds since the last sign of life. By the clock, as timers stand still while the machine sleeps; it may have been
   * put back meanwhile.
   */
  get silence(): number {
    return Math.abs(Date.now() - this.#heardAt);
  }

  /** Counts the silence anew. */
  keepWaiting(): void {
    this.#heardAt = Date.now();
  }

  get #closed(): boolean {
    return this.#abort.signal.aborted;
  }

  async #run({ url, headers, body }: StreamRequest): Promise<void> {
    const init = { method: body === undefined ? 'GET' : 'POST', headers };
    let address: string;
    try {
      // Built on its own to tell an impossible request from a broken connection.
      address = new Request(url, init).url;
    } catch (error) {
      // Later, so that whoever creates the reader knows it before it reports.
      await Promise.resolve();
      if (!this.#closed) this.reports.exception(messageOf(error));
      return;
    }
    try {
      const { signal } = this.#abort;
      const response = await fetch(address, { ...init, signal, ...(body === undefined ? {} : { body }) });
      this.keepWaiting();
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
        if (!this.#closed && (!event || event === 'message')) this.reports.message(data, id || undefined);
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
      this.keepWaiting();
      parser.feed(decoder.decode(value, { stream: true }));
    }
  }
}
