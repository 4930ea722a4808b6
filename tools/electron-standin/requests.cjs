'use strict';
// Intercepts requests for documents: answers the host's own schemes, reports navigations and cancels them if the host
// prevents them. A sandbox policy blocks new windows, while Chromium still reports them.
const { createEvent, toHost } = require('./shared.cjs');

const NO_WINDOWS = {
  name: 'content-security-policy',
  value:
    'sandbox allow-scripts allow-same-origin allow-forms allow-modals allow-downloads allow-pointer-lock allow-presentation allow-storage-access-by-user-activation allow-top-navigation allow-top-navigation-to-custom-protocols',
};
const ERR_FAILED = -2;

/** Whether the host prevents a navigation. */
function isRefused(contents, name, url) {
  const event = createEvent({ url, isMainFrame: true });
  contents.emit(name, event, url);
  return event.defaultPrevented;
}

async function answerRequest(contents, paused) {
  const { requestId, request, responseStatusCode: status, responseHeaders = [] } = paused;
  const url = toHost(request.url);
  const isDocument = paused.resourceType === 'Document';
  const isMain = isDocument && paused.frameId === contents.targetId;
  const refuse = () => contents.send_('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
  const failed = (text) => {
    if (isMain) contents.emit('did-fail-load', createEvent(), ERR_FAILED, text, url, true);
  };

  if (paused.responseErrorReason) {
    failed(paused.responseErrorReason);
    return contents.send_('Fetch.continueRequest', { requestId });
  }
  if (status) {
    const target = responseHeaders.find(({ name }) => name.toLowerCase() === 'location')?.value;
    if (target && status >= 300 && status < 400) {
      const next = toHost(new URL(target, request.url).href);
      if (isMain && isRefused(contents, 'will-redirect', next)) return refuse();
      return contents.send_('Fetch.continueRequest', { requestId });
    }
    const headers = [...responseHeaders, NO_WINDOWS];
    return contents.send_('Fetch.continueResponse', {
      requestId,
      responseCode: status,
      responseHeaders: headers,
    });
  }
  if (isMain && !paused.redirectedRequestId && contents.expected !== request.url) {
    const address = url + (request.urlFragment ?? '');
    if (isRefused(contents, 'will-navigate', address)) return refuse();
  }

  const handler = url === request.url ? undefined : contents.session.handlers.get(url.split(':')[0]);
  if (!handler) return contents.send_('Fetch.continueRequest', { requestId });
  const response = await handler(new Request(url, { headers: request.headers }));
  if (response.type === 'error') {
    await contents.send_('Fetch.failRequest', { requestId, errorReason: 'Failed' });
    return failed('ERR_FAILED');
  }
  const headers = [...response.headers].map(([name, value]) => ({ name, value }));
  return contents.send_('Fetch.fulfillRequest', {
    requestId,
    responseCode: response.status,
    responseHeaders: isDocument ? [...headers, NO_WINDOWS] : headers,
    body: Buffer.from(await response.arrayBuffer()).toString('base64'),
  });
}

module.exports = { answerRequest };
