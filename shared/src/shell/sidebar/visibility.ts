import { useSyncExternalStore } from 'react';
import { getGlobalStorageManager } from '@/core/storage';

const SHOW_SIDEBAR_STORAGE_KEY = 'SHOW_SIDEBAR';

/**
 * Whether the main sidebar is docked or collapsed to a rail. Stores the user's choice, but not temporary
 * changes.
 */
export class MainSidebarVisibilityStore {
  #visible = true;
  /** The user's choice, which applies again after a temporary change. */
  #userChoice = true;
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
    this.#userChoice = visible;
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
    this.#apply(this.#userChoice);
  };
  toggle = (): void => this.setVisible(!this.#visible);

  async #restore(): Promise<void> {
    try {
      const stored = await getGlobalStorageManager().get(SHOW_SIDEBAR_STORAGE_KEY);
      if (this.#explicitlySet || stored == null) return;
      this.#userChoice = stored !== false;
      // A page may have docked it meanwhile.
      if (!this.#isTemporary) this.#apply(this.#userChoice);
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

/** Shared by the title bar and the sidebar. */
export const mainSidebarVisibility = new MainSidebarVisibilityStore();

export function useMainSidebarVisibility() {
  const { subscribe, getSnapshot, getServerSnapshot, setVisible, setVisibleTemporarily, toggle } =
    mainSidebarVisibility;
  const visible = useSyncExternalStore(subscribe, getSnapshot, getServerSnapshot);
  return { visible, setVisible, setVisibleTemporarily, toggle };
}
