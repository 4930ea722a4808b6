import { useEffect, useEffectEvent } from 'react';
import { Platform } from './platform';
import type { CrossPlatformEvents } from './event-map';
import { nativeServices, type EventSubscription } from './native-services';

export * from './event-map';

type Payload<Name extends keyof CrossPlatformEvents> = CrossPlatformEvents[Name];
type PayloadArgument<Name extends keyof CrossPlatformEvents> =
  undefined extends Payload<Name> ? [payload?: Payload<Name>] : [payload: Payload<Name>];

const hasWindow = (): boolean => Platform.OS === 'web' && typeof window !== 'undefined';

/** Delivers an event synchronously; without a subscriber it is lost. */
export function emitCrossPlatformEvent<Name extends keyof CrossPlatformEvents>(
  name: Name,
  ...payload: PayloadArgument<Name>
): void {
  deliverCrossPlatformEvent(name, ...payload);
}

/** Delivers an event and returns whether there was a subscriber; the code of the target screen may still be loading. */
export function deliverCrossPlatformEvent<Name extends keyof CrossPlatformEvents>(
  name: Name,
  ...[payload]: PayloadArgument<Name>
): boolean {
  // Subscribers call `preventDefault` to confirm the event; `dispatchEvent` then returns false.
  if (hasWindow()) return !window.dispatchEvent(new CustomEvent(name, { detail: payload, cancelable: true }));
  if (Platform.OS === 'ios' || Platform.OS === 'android') nativeServices().events?.emit(name, payload);
  return true;
}

/** Subscribes to an event. */
export function subscribeCrossPlatformEvent<Name extends keyof CrossPlatformEvents>(
  name: Name,
  handler: (payload: Payload<Name>) => void,
): EventSubscription {
  if (hasWindow()) {
    const listener = (event: Event) => {
      event.preventDefault();
      handler((event as CustomEvent<Payload<Name>>).detail);
    };
    window.addEventListener(name, listener);
    return { remove: () => window.removeEventListener(name, listener) };
  }
  const { events } = nativeServices();
  if ((Platform.OS === 'ios' || Platform.OS === 'android') && events)
    return events.addListener(name, handler);
  console.warn(`[EventUtils] Unsupported platform: ${Platform.OS}`);
  return { remove: () => {} };
}

type Handlers = { [Name in keyof CrossPlatformEvents]?: (payload: Payload<Name>) => void };

/** Subscribes to several events; returns the function to unsubscribe. */
export function subscribeCrossPlatformEvents(handlers: Handlers): () => void {
  const subscriptions = (Object.keys(handlers) as (keyof Handlers)[]).map((name) =>
    subscribeCrossPlatformEvent(name, handlers[name] as (payload: unknown) => void),
  );
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}

/** Subscribes while mounted; always calls the latest handler. */
export function useCrossPlatformEvent<Name extends keyof CrossPlatformEvents>(
  name: Name,
  handler: (payload: Payload<Name>) => void,
): void {
  const onEvent = useEffectEvent(handler);
  useEffect(() => {
    const subscription = subscribeCrossPlatformEvent(name, (payload) => onEvent(payload));
    return () => subscription.remove();
  }, [name]);
}

type Listener = (...args: never[]) => void;

/** An emitter without types. New events belong in `CrossPlatformEvents`. */
export class SimpleEventEmitter {
  #listeners = new Map<string, Listener[]>();

  on(name: string, listener: Listener): void {
    this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), listener]);
  }

  off(name: string, listener: Listener): void {
    const remaining = (this.#listeners.get(name) ?? []).filter((other) => other !== listener);
    this.#listeners.set(name, remaining);
  }

  emit(name: string, ...args: unknown[]): void {
    for (const listener of this.#listeners.get(name) ?? []) {
      try {
        (listener as (...all: unknown[]) => void)(...args);
      } catch (error) {
        console.error(`Error in event listener for ${name}:`, error);
      }
    }
  }
}

export const appEventEmitter = new SimpleEventEmitter();
export const globalEventEmitter = appEventEmitter;
