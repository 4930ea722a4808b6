import type { Service } from './core/service';

/** Component tests run in jsdom, whose bodies and signals Node's Request does not accept. These functions convert them. */

const bytesOf = (blob: Blob): Promise<ArrayBuffer> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as ArrayBuffer));
    reader.addEventListener('error', () => reject(reader.error ?? new Error('unreadable file')));
    reader.readAsArrayBuffer(blob);
  });

async function encodeMultipart(form: FormData): Promise<{ type: string; content: Uint8Array<ArrayBuffer> }> {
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
  // The types have a separate overload for each kind of part.
  const content = new Uint8Array(
    Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part) : Buffer.from(part)))),
  );
  return { type: `multipart/form-data; boundary=${boundary}`, content };
}

export async function toNodeBody(
  body: BodyInit | null | undefined,
): Promise<{ type?: string; content?: BodyInit }> {
  if (body === null || body === undefined) return {};
  if (body instanceof FormData) return encodeMultipart(body);
  if (body instanceof Blob) return { type: body.type, content: await bytesOf(body) };
  return { content: body };
}

/** Works like the client's `fetch`, but is answered by a service in this process. */
export async function fetchFromService(
  service: Service,
  input: RequestInfo | URL,
  { signal, body, headers, ...init }: RequestInit = {},
): Promise<Response> {
  const abortReason = () => signal?.reason ?? new DOMException('The operation was aborted.', 'AbortError');
  if (signal?.aborted) throw abortReason();
  const aborted = new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(abortReason()), { once: true });
  });
  aborted.catch(() => {});
  const { type, content } = await toNodeBody(body);
  const request = new Request(input, {
    ...init,
    ...(headers ? { headers } : {}),
    ...(content ? { body: content } : {}),
  });
  if (type && !new Headers(headers).has('content-type')) request.headers.set('content-type', type);
  const response = await Promise.race([service.fetch(request), aborted]);
  if (!signal || !response.body) return response;
  // Aborting also stops reading a response that has started.
  const pipe = new TransformStream<Uint8Array, Uint8Array>();
  const stop = new AbortController();
  signal.addEventListener('abort', () => stop.abort(abortReason()), { once: true });
  void response.body.pipeTo(pipe.writable, { signal: stop.signal }).catch(() => {});
  return new Response(pipe.readable, response);
}

/** An XMLHttpRequest that sends to the service, with the parts that client uploads use. */
export function uploadsTo(service: Service): typeof XMLHttpRequest {
  return class extends EventTarget {
    readonly upload = new EventTarget();
    status = 0;
    responseText = '';
    private readonly stop = new AbortController();
    private method = 'GET';
    private address = '';
    private readonly headers = new Headers();
    private responseHeaders = new Headers();

    open(method: string, address: string) {
      Object.assign(this, { method, address });
    }
    setRequestHeader(name: string, value: string) {
      this.headers.set(name, value);
    }
    getResponseHeader(name: string) {
      return this.responseHeaders.get(name);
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
      fetchFromService(service, this.address, { method, headers, signal, ...(body ? { body } : {}) })
        .then(async (response) => {
          progress(total);
          this.status = response.status;
          this.responseHeaders = response.headers;
          this.responseText = await response.text();
          this.dispatchEvent(new ProgressEvent('load'));
        })
        .catch(() => this.dispatchEvent(new ProgressEvent(signal.aborted ? 'abort' : 'error')));
    }
  } as unknown as typeof XMLHttpRequest;
}
