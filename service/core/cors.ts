/** The client's page comes from another origin than the service, so every answer says that it may read it. */
const HEADERS = [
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

export function allowReading(request: Request, answer: Response): Response {
  const origin = request.headers.get('origin');
  if (!origin) return answer;
  const headers = new Headers(answer.headers);
  headers.set('Access-Control-Allow-Origin', origin);
  headers.append('Vary', 'Origin');
  headers.set('Access-Control-Expose-Headers', 'Content-Disposition');
  return new Response(answer.body, { status: answer.status, headers });
}

export const preflight = (): Response =>
  new Response('{}', {
    headers: {
      'content-type': 'application/json',
      'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
      'Access-Control-Allow-Headers': HEADERS.join(', '),
      'Access-Control-Allow-Private-Network': 'true',
      'Access-Control-Max-Age': '600',
    },
  });
