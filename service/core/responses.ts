import { isUserReadableText } from '@/core/errors/readable-text';

/** Thrown by a route to reject a request; `text` is shown to the user. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    readonly text: string,
    readonly code: number | string = status,
    readonly details?: Record<string, unknown>,
  ) {
    super(text);
    // The client would replace this text by a general one, and the user would not learn the reason.
    if (!isUserReadableText(text)) throw new TypeError(`The client does not show "${this.message}"`);
  }
}

/** For a path that no domain implements; the service logs it. */
export const notImplemented = (): HttpError => new HttpError(501, '本地服务尚未提供此功能');

export const json = (body: unknown, status = 200): Response =>
  new Response(JSON.stringify(body ?? {}), {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8' },
  });

/** The error body, in a shape that every error reader of the client understands. */
export const errorResponse = ({
  status,
  text,
  code,
  details,
}: Pick<HttpError, 'status' | 'text' | 'code' | 'details'>): Response =>
  json({ code, error_code: code, error: text, message: text, details }, status);

export const createdResponse = (body: unknown): Response => json(body, 201);

/** The envelope of endpoints whose body carries a status code of its own. */
export const codedBody = (data: unknown, more: Record<string, unknown> = {}): Record<string, unknown> => ({
  code: 200,
  message: 'success',
  data,
  ...more,
});

export const html = (text: string, status = 200): Response =>
  new Response(text, { status, headers: { 'content-type': 'text/html; charset=utf-8' } });

/** A file or picture; with a name it is sent as a download. */
export function fileResponse(content: Uint8Array, type: string, name?: string): Response {
  const headers = new Headers({ 'content-type': type });
  if (name) headers.set('content-disposition', `attachment; filename*=UTF-8''${encodeURIComponent(name)}`);
  return new Response(content as Uint8Array<ArrayBuffer>, { headers });
}

export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
