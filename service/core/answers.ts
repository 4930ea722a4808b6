/** Thrown by a route to refuse a request; `text` is shown to the user. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly text: string,
    readonly code: number | string = status,
    readonly details?: Record<string, unknown>,
  ) {
    super(text);
  }
}

/** A path that no domain answers yet; the service names it in its log. */
export const notServed = (): Refusal => new Refusal(501, '本地服务尚未提供此功能');

export const json = (body: unknown, status = 200): Response =>
  new Response(JSON.stringify(body ?? {}), {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8' },
  });

/** The one error body that every reader of the client understands. */
export const refused = ({ status, text, code, details }: Refusal): Response =>
  json({ code, error_code: code, error: text, message: text, details }, status);

export const created = (body: unknown): Response => json(body, 201);

/** The envelope of the services that answer with a code of their own. */
export const coded = (data: unknown, more: Record<string, unknown> = {}): Record<string, unknown> => ({
  code: 200,
  message: 'success',
  data,
  ...more,
});

export const html = (text: string, status = 200): Response =>
  new Response(text, { status, headers: { 'content-type': 'text/html; charset=utf-8' } });

/** A file or picture; with a name it is offered as a download. */
export function bytes(content: Uint8Array, type: string, name?: string): Response {
  const headers = new Headers({ 'content-type': type });
  if (name) headers.set('content-disposition', `attachment; filename*=UTF-8''${encodeURIComponent(name)}`);
  return new Response(content as Uint8Array<ArrayBuffer>, { headers });
}

export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
