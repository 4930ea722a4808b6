import { draftKey } from '@/navigation/drafts';
import { getGlobalStorageManager } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { ComposerAttachment } from '../attachments/attachment';
import { subscribeFileReferences } from '@/conversation/library/file-reference-draft';
import type { DraftPlaces } from './draft';
import { merge, NOTHING_ENCLOSED, type Enclosed } from './enclosures';
import { followRefused } from './returned-draft';

const WRITE_MS = 400;
const PLACE = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;

/** What the device holds for a chat. Of its files those that have arrived: the service has them. */
interface Kept extends Enclosed {
  files: Omit<ComposerAttachment, 'file'>[];
}
const toKept = ({ file: _, ...attachment }: ComposerAttachment): Kept['files'][number] => ({
  ...attachment,
  localUri: attachment.key,
});

/**
 * Brings back after a restart what went along with a user's texts, and keeps it on the device from then on; gives the
 * way to stop.
 */
export async function keepEnclosures(places: DraftPlaces, userId: string): Promise<() => void> {
  const { chat, navigation, attachments, enclosures } = places;
  const storage = getGlobalStorageManager();
  const prefix = `with_${userId}_`;
  /** As text, by chat. */
  const kept = new Map<string, string>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write(): void {
    clearTimeout(timer);
    timer = undefined;
    const { attachments: shown, chat: shownIn, waiting } = attachments.getState();
    const files: Record<string, ComposerAttachment[]> = { ...waiting, [shownIn]: shown };
    const enclosed = new Map(enclosures.all());
    const { sent } = enclosures;
    if (sent) {
      const name = draftKey(sent.chat);
      enclosed.set(name, merge(sent, enclosed.get(name) ?? NOTHING_ENCLOSED));
      files[name] = [...sent.attachments, ...(files[name] ?? [])];
    }
    for (const name of new Set([...kept.keys(), ...enclosed.keys(), ...Object.keys(files)])) {
      const { quotes, references } = enclosed.get(name) ?? NOTHING_ENCLOSED;
      const arrived = (files[name] ?? [])
        .filter(({ uploadStatus }) => uploadStatus === 'success')
        .map(toKept);
      const value: Kept = { quotes, references, files: arrived };
      const text = quotes.length + references.length + arrived.length ? JSON.stringify(value) : '';
      if (text === (kept.get(name) ?? '')) continue;
      kept.set(name, text);
      const done = text ? storage.set(prefix + name, value, PLACE) : storage.remove(prefix + name, PLACE);
      // The storage has logged it; what was chosen is still in its box.
      done.catch(() => undefined);
    }
  }
  const later = () => {
    timer ??= setTimeout(write, WRITE_MS);
  };

  const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
  for (const key of keys) {
    const found = await storage.get<Partial<Kept>>(key, PLACE);
    const name = key.slice(prefix.length);
    const { quotes = [], references = [], files = [] } = found ?? {};
    kept.set(name, JSON.stringify({ quotes, references, files }));
    enclosures.giveBack({ quotes, references }, name);
    if (files.length)
      attachments.getState().giveBack(
        files.map((file) => ({ ...file, file: new Blob() })),
        name,
      );
  }
  const stops = [
    chat.subscribe(later),
    navigation.subscribe(later),
    attachments.subscribe(later),
    subscribeFileReferences(later),
    followRefused(places),
  ];
  window.addEventListener('pagehide', write);
  later();
  return () => {
    for (const stop of stops) stop();
    window.removeEventListener('pagehide', write);
    write();
  };
}
