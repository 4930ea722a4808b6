type Callback = (event: unknown, message: unknown) => void;

const MAX_QUEUE_SIZE = 50;

/**
 * Passes messages to the callbacks of a web page that is embedded in the client (the guest). They come from the client's
 * page, which the guest calls its host. Messages that arrive early are queued for the first callback.
 */
export function createGuestMessages() {
  const hostMessageCallbacks: Callback[] = [];
  const messageQueue: unknown[] = [];

  function deliver(message: unknown): void {
    for (const [position, callback] of [...hostMessageCallbacks].entries()) {
      try {
        callback({}, message);
      } catch (error) {
        console.error(`[guest] Callback ${position} failed:`, error);
      }
    }
  }

  function processQueuedMessages(): void {
    for (const message of messageQueue.splice(0)) deliver(message);
  }

  return {
    processMessage(message: unknown): void {
      if (!message) {
        console.warn('[guest] An empty message was dropped.');
        return;
      }
      if (hostMessageCallbacks.length) {
        deliver(message);
        return;
      }
      if (messageQueue.length >= MAX_QUEUE_SIZE) messageQueue.shift();
      messageQueue.push(message);
    },
    /** Returns a function that removes the callback. */
    onHostMessage(callback: unknown): (() => void) | undefined {
      if (typeof callback !== 'function') {
        console.warn('[guest] onHostMessage needs a function.');
        return undefined;
      }
      const own: Callback = (event, message) => void callback(event, message);
      hostMessageCallbacks.push(own);
      processQueuedMessages();
      return () => {
        const position = hostMessageCallbacks.indexOf(own);
        if (position >= 0) hostMessageCallbacks.splice(position, 1);
      };
    },
  };
}
