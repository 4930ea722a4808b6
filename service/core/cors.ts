/**
 * Request headers that the client may send. Its page has another origin than the service, so responses need
 * CORS headers.
 */
const ALLOWED_HEADERS = [
  'Authorization',
  'Content-Type',
  'Accept',
  'Cache-Control',
  'apikey',
  'X-Client-Info',
  'X-Requested-With',
  'X-Device-Id',
  'X-Platform',
  'X-OS',
  'X-App-Version',
  'X-Device-Info',
  'X-Supabase-Api-Version',
  'X-Upsert',
  'Last-Event-ID',
];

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
      'Access-Control-Allow-Headers': ALLOWED_HEADERS.join(', '),
      'Access-Control-Allow-Private-Network': 'true',
      'Access-Control-Max-Age': '600',
    },
  });
