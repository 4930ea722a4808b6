import { draftKey } from '@/navigation/drafts';
import { createListMerger } from '@/core/storage/merge-drafts';
import { persistDrafts } from '@/core/storage/persist-drafts';
import type { ComposerAttachment } from '../attachments/attachment';
import { release } from '../attachments/attachment';
import { subscribeFileReferences } from '@/conversation/library/file-reference-draft';
import type { DraftPlaces } from './draft';
import { merge, NOTHING_ENCLOSED, type Enclosed } from './enclosures';
import { followRefused } from './returned-draft';

/** What the device holds for a chat. Of its files those that have arrived: the service has them. */
interface Kept extends Enclosed {
  files: Omit<ComposerAttachment, 'file'>[];
}
const toKept = ({ file: _, ...attachment }: ComposerAttachment): Kept['files'][number] => ({
  ...attachment,
  localUri: attachment.key,
});
const NOTHING_KEPT: Kept = { ...NOTHING_ENCLOSED, files: [] };
const hasArrived = ({ uploadStatus }: ComposerAttachment): boolean => uploadStatus === 'success';

function isAmong(items: readonly unknown[]): (item: unknown) => boolean {
  const texts = new Set(items.map((item) => JSON.stringify(item)));
  return (item) => texts.has(JSON.stringify(item));
}

/**
 * Brings back after a restart what went along with a user's texts, and keeps it on the device from then on; gives the
 * way to stop.
 */
export function keepEnclosures(places: DraftPlaces, userId: string): () => void {
  const { chat, navigation, attachments, enclosures } = places;

  function read(): Record<string, Kept> {
    const { attachments: shown, chat: shownIn, otherChats } = attachments.getState();
    const files: Record<string, ComposerAttachment[]> = { ...otherChats, [shownIn]: shown };
    const enclosed = new Map(enclosures.all());
    const { sent } = enclosures;
    if (sent) {
      const name = draftKey(sent.chat);
      enclosed.set(name, merge(sent, enclosed.get(name) ?? NOTHING_ENCLOSED));
      files[name] = [...sent.attachments, ...(files[name] ?? [])];
    }
    return Object.fromEntries(
      [...new Set([...enclosed.keys(), ...Object.keys(files)])].flatMap((name) => {
        const { quotes, references } = enclosed.get(name) ?? NOTHING_ENCLOSED;
        const arrived = (files[name] ?? []).filter(hasArrived).map(toKept);
        const isEmpty = !quotes.length && !references.length && !arrived.length;
        return isEmpty ? [] : [[name, { quotes, references, files: arrived }] as const];
      }),
    );
  }

  /** Takes out what has been sent or removed in another window. */
  function keepOnly(name: string, there: Kept): void {
    enclosures.change(name, ({ quotes, references }) => ({
      quotes: quotes.filter(isAmong(there.quotes)),
      references: references.filter(isAmong(there.references)),
    }));
    const isFileThere = isAmong(there.files);
    const { attachments: shown, chat: shownIn, otherChats } = attachments.getState();
    const files = (shownIn === name ? shown : otherChats[name]) ?? [];
    const left = files.filter((file) => !hasArrived(file) || isFileThere(toKept(file)));
    if (left.length === files.length) return;
    for (const file of files) if (!left.includes(file)) release(file);
    attachments.setState(
      shownIn === name ? { attachments: left } : { otherChats: { ...otherChats, [name]: left } },
    );
  }

  let stopFollowing: (() => void) | undefined;
  const keeper = persistDrafts<Kept>({
    prefix: `with_${userId}_`,
    isPermanent: true,
    merger: createListMerger(),
    restore(found) {
      for (const [name, { quotes = [], references = [], files = [] }] of Object.entries<Partial<Kept>>(
        found,
      )) {
        enclosures.giveBack({ quotes, references }, name);
        if (files.length)
          attachments.getState().restore(
            files.map((file) => ({ ...file, file: new Blob() })),
            name,
          );
      }
      stopFollowing = followRefused(places);
    },
    read,
    onRemoteChange: (name, there) => keepOnly(name, { ...NOTHING_KEPT, ...there }),
    subscribe(onChange) {
      const stops = [
        chat.subscribe(onChange),
        navigation.subscribe(onChange),
        attachments.subscribe(onChange),
        subscribeFileReferences(onChange),
      ];
      return () => stops.forEach((stop) => stop());
    },
  });
  return () => {
    stopFollowing?.();
    keeper.stop();
  };
}
