import { createElement, lazy, type ComponentType, type FunctionComponent } from 'react';

/** Whether code or styles could not be fetched: as Chromium and Firefox, Safari, and the loader of styles say it. */
export const isMissingCode = (failure: unknown): boolean =>
  /dynamically imported module|Importing a module script|preload CSS/.test(String(failure));

/** Told when a press needs such code. */
export const MISSING_CODE = '没有加载成功，请检查网络，或刷新页面后再试';

/** A failure reaches its boundary first; whoever tries again later finds the part unloaded, not failed. */
const FORGET_FAILURE_AFTER_MS = 200;

/**
 * A part of a screen that is loaded when it is first drawn, or before by `preload`. What has been loaded is drawn at
 * once; React's own `lazy` shows its fallback even then, keeps a fallback for a third of a second, and never loads
 * again what could not be loaded once.
 */
export function lazyPart<Props>(load: () => Promise<ComponentType<Props>>) {
  let loaded: { default: ComponentType<Props> } | undefined;
  const preload = async () => (loaded ??= { default: await load() });
  // oxlint-disable-next-line unicorn/no-thenable -- React takes what answers before `then` returns without waiting
  const atHand = { then: (take: (module: typeof loaded) => void) => take(loaded) };
  const begin = () =>
    lazy(() => {
      if (loaded) return atHand as unknown as ReturnType<typeof preload>;
      const loading = preload();
      loading.catch(() => setTimeout(() => (current = begin()), FORGET_FAILURE_AFTER_MS));
      return loading;
    });
  let current = begin();
  const Part = (props: object) => createElement(current as unknown as ComponentType<object>, props);
  return Object.assign(Part as FunctionComponent<Props>, { preload });
}
