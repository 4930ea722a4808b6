import type { StoreApi } from 'zustand';
import { getGlobalStorageManager } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { StepEdits } from '../cards/props';
import { dirtyStepEdits } from './edits';
import type { StepDrafts } from './step-drafts';

const WRITE_MS = 400;
const PLACE = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;
/** By then a plan has been decided elsewhere, or its mails are others. */
const LASTS_MS = 7 * 24 * 60 * 60 * 1000;

/**
 * Brings back the texts that a user had begun when they left outreach or the client, and keeps them on the device from then
 * on; gives the way to stop. Whether a mail is to go out at once is chosen anew.
 */
export function keepStepDrafts(
  { getState, setState, subscribe }: StoreApi<StepDrafts>,
  userId: string,
): () => void {
  const storage = getGlobalStorageManager();
  const prefix = `steps_${userId}_`;
  /** What the device holds; nothing until that is known. */
  let kept: StepDrafts['plans'] | null = null;
  let hasStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write(): void {
    clearTimeout(timer);
    timer = undefined;
    if (!kept) return;
    const { plans } = getState();
    for (const [workflow, drafts] of Object.entries(plans)) {
      if (drafts === kept[workflow]) continue;
      const texts = dirtyStepEdits(drafts);
      const done = Object.keys(texts).length
        ? storage.set(prefix + workflow, texts, { ...PLACE, expires: Date.now() + LASTS_MS })
        : storage.remove(prefix + workflow, PLACE);
      // The storage has logged it; the text is still in its editor.
      done.catch(() => undefined);
    }
    kept = plans;
  }
  async function begin(): Promise<void> {
    const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
    const texts = await Promise.all(keys.map((key) => storage.get<StepEdits>(key, PLACE)));
    if (hasStopped) return;
    kept = Object.fromEntries(keys.map((key, at) => [key.slice(prefix.length), texts[at] ?? {}]));
    const found = kept;
    // What was typed meanwhile is newer.
    setState(({ plans }) => ({ plans: { ...found, ...plans } }));
  }

  begin().catch(() => undefined);
  const unsubscribe = subscribe(() => {
    timer ??= setTimeout(write, WRITE_MS);
  });
  window.addEventListener('pagehide', write);
  return () => {
    unsubscribe();
    window.removeEventListener('pagehide', write);
    write();
    hasStopped = true;
  };
}
