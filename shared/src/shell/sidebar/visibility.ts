import { useSyncExternalStore } from 'react';
import { getGlobalStorageManager } from '@/core/storage';

export const SHOW_SIDEBAR_STORAGE_KEY = 'SHOW_SIDEBAR';

/** Whether the main sidebar is docked or a narrow rail. The user's own choice is remembered, passing ones are not. */
export class MainSidebarVisibilityStore {
  #visible = true;
  /** The user's own choice, under whatever passing change. */
  #chosen = true;
  #hydrationStarted = false;
  #explicitlySet = false;
  #isTemporary = false;
  readonly #listeners = new Set<() => void>();

  subscribe = (listener: () => void): (() => void) => {
    if (!this.#hydrationStarted) {
      this.#hydrationStarted = true;
      void this.#restore();
    }
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
  getSnapshot = (): boolean => this.#visible;
  getServerSnapshot = (): boolean => true;

  setVisible = (visible: boolean): void => {
    this.#explicitlySet = true;
    this.#chosen = visible;
    this.#isTemporary = false;
    this.#apply(visible);
    getGlobalStorageManager()
      .set(SHOW_SIDEBAR_STORAGE_KEY, visible)
      .catch((error: unknown) => console.warn('[sidebar-visibility] persist failed:', error));
  };
  setVisibleTemporarily = (visible: boolean): void => {
    this.#isTemporary = true;
    this.#apply(visible);
  };
  endTemporaryChange = (): void => {
    this.#isTemporary = false;
    this.#apply(this.#chosen);
  };
  toggle = (): void => this.setVisible(!this.#visible);

  async #restore(): Promise<void> {
    try {
      const remembered = await getGlobalStorageManager().get(SHOW_SIDEBAR_STORAGE_KEY);
      if (this.#explicitlySet || remembered == null) return;
      this.#chosen = remembered !== false;
      // A page that docks it may have opened before.
      if (!this.#isTemporary) this.#apply(this.#chosen);
    } catch (error) {
      console.warn('[sidebar-visibility] restore failed:', error);
    }
  }

  #apply(visible: boolean): void {
    if (visible === this.#visible) return;
    this.#visible = visible;
    for (const listener of this.#listeners) {
      try {
        listener();
      } catch (error) {
        console.error('[sidebar-visibility] listener failed:', error);
      }
    }
  }
}

/** One for the page: title bar and sidebar share it. */
export const mainSidebarVisibility = new MainSidebarVisibilityStore();

export function useMainSidebarVisibility() {
  const { subscribe, getSnapshot, getServerSnapshot, setVisible, setVisibleTemporarily, toggle } =
    mainSidebarVisibility;
  const visible = useSyncExternalStore(subscribe, getSnapshot, getServerSnapshot);
  return { visible, setVisible, setVisibleTemporarily, toggle };
}
