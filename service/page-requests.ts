import type { Service } from './core/service';

const toNodeBlob = async (file: Blob): Promise<Blob> =>
  new Response(await file.arrayBuffer(), { headers: { 'content-type': file.type } }).blob();

/** Component tests run in jsdom, whose files and forms Node's Request does not accept; this converts them. */
export async function toNodeBody(body: BodyInit): Promise<BodyInit> {
  if (body instanceof Blob) return toNodeBlob(body);
  if (!(body instanceof FormData)) return body;
  const form = await new Response(new URLSearchParams()).formData();
  for (const [name, value] of body.entries())
    if (typeof value === 'string') form.append(name, value);
    else form.append(name, await toNodeBlob(value), value.name);
  return form;
}

/** Works like the client's `fetch`, but is answered by a service in this process. */
export async function fetchFromService(
  service: Service,
  input: RequestInfo | URL,
  { signal, body, ...init }: RequestInit = {},
): Promise<Response> {
  const abortReason = () => signal?.reason ?? new DOMException('The operation was aborted.', 'AbortError');
  if (signal?.aborted) throw abortReason();
  const aborted = new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(abortReason()), { once: true });
  });
  aborted.catch(() => {});
  const request = new Request(input, { ...init, ...(body ? { body: await toNodeBody(body) } : {}) });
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
