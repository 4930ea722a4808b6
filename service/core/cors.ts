import type { IncomingHttpHeaders } from 'node:http';

/** Request headers that the client may send. Its page has another origin than the service, so responses need CORS headers. */
const ALLOWED_HEADERS =
  'Authorization, Content-Type, Accept, Cache-Control, Last-Event-ID, X-Requested-With, ' +
  'X-Device-Id, X-Platform, X-OS, X-App-Version, X-Device-Info, ' +
  'apikey, X-Client-Info, X-Supabase-Api-Version, X-Upsert';

const CLIENT_ORIGIN = 'app://client';
const isThisMachine = (address: string): boolean =>
  URL.canParse(address) && /^(?:(?:.+\.)?localhost|127\.0\.0\.1|\[::1\])$/.test(new URL(address).hostname);

/**
 * Whether a request comes from another web site that is open on this machine. Such a site can also give its own host
 * name this machine's address.
 */
export const isFromOtherSite = ({ host, origin = CLIENT_ORIGIN }: IncomingHttpHeaders): boolean =>
  !isThisMachine(`http://${host}`) || !(origin === CLIENT_ORIGIN || isThisMachine(origin));

export function withCorsHeaders(request: Request, response: Response): Response {
  const origin = request.headers.get('origin');
  if (!origin) return response;
  const headers = new Headers(response.headers);
  headers.set('Access-Control-Allow-Origin', origin);
  headers.append('Vary', 'Origin');
  headers.set('Access-Control-Expose-Headers', 'Content-Disposition');
  return new Response(response.body, { status: response.status, headers });
}

export const preflight = (): Response =>
  new Response('{}', {
    headers: {
      'content-type': 'application/json',
      'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
      'Access-Control-Allow-Headers': ALLOWED_HEADERS,
      'Access-Control-Allow-Private-Network': 'true',
      'Access-Control-Max-Age': '600',
    },
  });
