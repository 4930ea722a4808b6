import { createElement, lazy, type ComponentType, type FunctionComponent } from 'react';
import { loadCode } from './load-code';

/** Shown when the code for a user action cannot be loaded. */
export const MISSING_CODE = '没有加载成功，请检查网络，或刷新页面后再试';

/** Delay before a failed part is reset; the error must reach its boundary first. */
const RESET_AFTER_MS = 200;

/** A resolved promise that calls back synchronously, which React's `lazy` needs to render without suspending. */
const resolveSynchronously = <Value>(value: Value): Promise<Value> => {
  // oxlint-disable-next-line unicorn/no-thenable -- a real promise always calls back later
  const thenable = { then: (resolve: (value: Value) => void) => resolve(value) };
  return thenable as unknown as Promise<Value>;
};

/**
 * A component that is loaded on its first render, or before by `preload`. In contrast to React's `lazy`, a loaded
 * component renders immediately without a fallback, and a failed one can be loaded again.
 */
export function lazyPart<Props>(load: () => Promise<ComponentType<Props>>) {
  let loaded: { default: ComponentType<Props> } | undefined;
  const preload = async () => (loaded ??= { default: await loadCode(load) });
  const createLazy = () =>
    lazy(() => {
      if (loaded) return resolveSynchronously(loaded);
      const loading = preload();
      // React's `lazy` never loads again after an error, so a new one replaces it.
      loading.catch(() => setTimeout(() => (lazyComponent = createLazy()), RESET_AFTER_MS));
      return loading;
    });
  let lazyComponent = createLazy();
  const Part = (props: object) => createElement(lazyComponent as unknown as ComponentType<object>, props);
  return Object.assign(Part as FunctionComponent<Props>, { preload });
}
