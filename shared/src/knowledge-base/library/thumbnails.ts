import { useContext, useEffect, useState } from 'react';
import { fetchFileBlob } from '@/conversation/library/file-bytes';
import type { FileLibraryItem } from '@/conversation/library/types';
import { AccountReadingsContext } from '@/core/reading/account-readings';
import { onceFor } from '@/platform/once-for';
import { getKnowledgeBaseAsset } from '../api/asset';

const MAX_CACHE = 120;
const MAX_CONCURRENT = 4;

/** The file's bytes, wherever they are stored; nothing when they could not be had. */
export async function readFileBytes(item: FileLibraryItem): Promise<Blob | null> {
  const { source, kb, file } = item;
  if (source === 'kb' && kb?.path) return getKnowledgeBaseAsset(kb.path, item);
  return typeof file?.fileId === 'number' ? fetchFileBlob(file.fileId, item) : null;
}

/** A replaced file has another picture. */
const thumbKeyOf = ({ uid, updatedAt }: FileLibraryItem): string => `${uid} ${updatedAt ?? ''}`;

/** The pictures of one user. The oldest goes first; whoever still shows it keeps its own hold on it. */
class Thumbnails {
  private readonly kept = new Map<string, Blob>();
  private readonly coming = new Map<string, Promise<Blob | null>>();
  private readonly queue: (() => void)[] = [];
  private running = 0;

  async load(item: FileLibraryItem): Promise<Blob | null> {
    const key = thumbKeyOf(item);
    const known = this.kept.get(key);
    if (known) return known;
    let coming = this.coming.get(key);
    if (!coming) {
      coming = this.fetch(item).finally(() => this.coming.delete(key));
      this.coming.set(key, coming);
    }
    const picture = await coming;
    if (picture) this.keep(key, picture);
    return picture;
  }

  private keep(key: string, picture: Blob): void {
    this.kept.set(key, picture);
    const [oldest] = this.kept.keys();
    if (this.kept.size > MAX_CACHE && oldest !== undefined) this.kept.delete(oldest);
  }

  private async fetch(item: FileLibraryItem): Promise<Blob | null> {
    if (this.running >= MAX_CONCURRENT) await new Promise<void>((start) => void this.queue.push(start));
    else this.running += 1;
    try {
      return await readFileBytes(item);
    } finally {
      // The place goes to the next one in the queue, if there is one.
      const next = this.queue.shift();
      if (next) next();
      else this.running -= 1;
    }
  }
}

/** They go with the account that they belong to. */
const thumbnailsOf = onceFor((_account: object) => new Thumbnails());

/** An address of the file's picture, once it is there. */
export function useFileThumb(
  item: FileLibraryItem,
  isWanted: boolean,
): { src: string | null; isLoading: boolean } {
  const account = useContext(AccountReadingsContext);
  const [state, setState] = useState<{ of: string; src: string | null } | null>(null);
  const key = thumbKeyOf(item);
  useEffect(() => {
    if (!isWanted) return;
    let isGone = false;
    let src: string | null = null;
    void thumbnailsOf(account)
      .load(item)
      .then((picture) => {
        if (isGone) return;
        src = picture && URL.createObjectURL(picture);
        setState({ of: key, src });
      });
    return () => {
      isGone = true;
      if (src) URL.revokeObjectURL(src);
    };
    // A reading of the list brings new records of the same files.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [account, key, isWanted]);
  const shown = state?.of === key ? state : null;
  return { src: shown?.src ?? null, isLoading: isWanted && !shown };
}
