import { lazy, type ComponentType } from 'react';

/**
 * A part of a screen that is loaded when it is first drawn, or before by `preload`. What has been loaded is drawn at
 * once; React's own `lazy` shows its fallback even then, and keeps a fallback for a third of a second.
 */
export function lazyPart<Props>(load: () => Promise<ComponentType<Props>>) {
  let loaded: { default: ComponentType<Props> } | undefined;
  const preload = async () => (loaded ??= { default: await load() });
  // oxlint-disable-next-line unicorn/no-thenable -- React takes what answers before `then` returns without waiting
  const atHand = { then: (take: (module: typeof loaded) => void) => take(loaded) };
  const Part = lazy(() => (loaded ? (atHand as unknown as ReturnType<typeof preload>) : preload()));
  return Object.assign(Part, { preload });
}
