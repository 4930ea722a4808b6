import type { Service } from './core/service';

/** Component tests run in a simulated page, whose bodies and signals are not those that Node's Request knows. */

const bytesOf = (blob: Blob): Promise<ArrayBuffer> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as ArrayBuffer));
    reader.addEventListener('error', () => reject(reader.error ?? new Error('unreadable file')));
    reader.readAsArrayBuffer(blob);
  });

async function multipart(form: FormData): Promise<{ type: string; content: Uint8Array<ArrayBuffer> }> {
  const boundary = `----${crypto.randomUUID()}`;
  const parts: (string | ArrayBuffer)[] = [];
  for (const [name, value] of form.entries()) {
    parts.push(`--${boundary}\r\nContent-Disposition: form-data; name="${name}"`);
    if (typeof value === 'string') parts.push('\r\n\r\n', value, '\r\n');
    else {
      const type = value.type || 'application/octet-stream';
      parts.push(`; filename="${value.name.replaceAll('"', '%22')}"\r\nContent-Type: ${type}\r\n\r\n`);
      parts.push(await bytesOf(value), '\r\n');
    }
  }
  parts.push(`--${boundary}--\r\n`);
  const content = new Uint8Array(
    Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part) : Buffer.from(part)))),
  );
  return { type: `multipart/form-data; boundary=${boundary}`, content };
}

export async function readable(
  body: BodyInit | null | undefined,
): Promise<{ type?: string; content?: BodyInit }> {
  if (body === null || body === undefined) return {};
  if (body instanceof FormData) return multipart(body);
  if (body instanceof Blob) return { type: body.type, content: await bytesOf(body) };
  return { content: body };
}

/** `fetch` as the client calls it, answered by a service in this process. */
export async function fetchFrom(
  service: Service,
  input: RequestInfo | URL,
  { signal, body, headers, ...init }: RequestInit = {},
): Promise<Response> {
  const cancelled = () => signal?.reason ?? new DOMException('The operation was aborted.', 'AbortError');
  if (signal?.aborted) throw cancelled();
  const gone = new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(cancelled()), { once: true });
  });
  gone.catch(() => {});
  const { type, content } = await readable(body);
  const request = new Request(input, {
    ...init,
    ...(headers ? { headers } : {}),
    ...(content ? { body: content } : {}),
  });
  if (type && !new Headers(headers).has('content-type')) request.headers.set('content-type', type);
  const answer = await Promise.race([service.fetch(request), gone]);
  if (!signal || !answer.body) return answer;
  // Aborting also ends the reading of an answer that has begun.
  const pipe = new TransformStream<Uint8Array, Uint8Array>();
  const stop = new AbortController();
  signal.addEventListener('abort', () => stop.abort(cancelled()), { once: true });
  void answer.body.pipeTo(pipe.writable, { signal: stop.signal }).catch(() => {});
  return new Response(pipe.readable, answer);
}

/** The upload channel with progress, as far as the client uses it. */
export function uploadsTo(service: Service): typeof XMLHttpRequest {
  return class extends EventTarget {
    readonly upload = new EventTarget();
    status = 0;
    responseText = '';
    private readonly stop = new AbortController();
    private method = 'GET';
    private address = '';
    private readonly headers = new Headers();
    private answered = new Headers();

    open(method: string, address: string) {
      Object.assign(this, { method, address });
    }
    setRequestHeader(name: string, value: string) {
      this.headers.set(name, value);
    }
    getResponseHeader(name: string) {
      return this.answered.get(name);
    }
    abort() {
      this.stop.abort();
    }
    send(body?: XMLHttpRequestBodyInit) {
      const total = body instanceof Blob ? body.size : 1;
      const progress = (loaded: number) =>
        this.upload.dispatchEvent(new ProgressEvent('progress', { lengthComputable: true, loaded, total }));
      progress(total / 2);
      const { method, headers } = this;
      const { signal } = this.stop;
      fetchFrom(service, this.address, { method, headers, signal, ...(body ? { body } : {}) })
        .then(async (answer) => {
          progress(total);
          this.status = answer.status;
          this.answered = answer.headers;
          this.responseText = await answer.text();
          this.dispatchEvent(new ProgressEvent('load'));
        })
        .catch(() => this.dispatchEvent(new ProgressEvent(signal.aborted ? 'abort' : 'error')));
    }
  } as unknown as typeof XMLHttpRequest;
}
