import { useContext, useEffect, useState } from 'react';
import { fetchFileBlob } from '@/conversation/library/file-bytes';
import type { FileLibraryItem } from '@/conversation/library/types';
import { AccountQueryCacheContext } from '@/core/reading/account-query-cache';
import { pictureAddress } from '@/platform/files/picture-address';
import { onceFor } from '@/platform/once-for';
import { getKnowledgeBaseAsset } from '../api/asset';

const MAX_CACHE = 120;
const MAX_CONCURRENT = 4;

/** Reads a file's content from its storage; null after a failure. */
export async function readFileBytes(item: FileLibraryItem): Promise<Blob | null> {
  const { source, kb, file } = item;
  if (source === 'kb' && kb?.path) return getKnowledgeBaseAsset(kb.path, item);
  return typeof file?.fileId === 'number' ? fetchFileBlob(file.fileId, item) : null;
}

/** Includes the time of the last change, because a replaced file has a new thumbnail. */
const thumbKeyOf = ({ uid, updatedAt }: FileLibraryItem): string => `${uid} ${updatedAt ?? ''}`;

/**
 * Loads and caches the thumbnails of one user. Visible thumbnails hold their own reference, so evicting them is safe.
 */
class Thumbnails {
  private readonly cache = new Map<string, Blob>();
  private readonly pending = new Map<string, Promise<Blob | null>>();
  private readonly queue: (() => void)[] = [];
  private running = 0;

  async load(item: FileLibraryItem): Promise<Blob | null> {
    const key = thumbKeyOf(item);
    const cached = this.cache.get(key);
    if (cached) return cached;
    let request = this.pending.get(key);
    if (!request) {
      request = this.fetch(item).finally(() => this.pending.delete(key));
      this.pending.set(key, request);
    }
    const image = await request;
    if (image) this.store(key, image);
    return image;
  }

  private store(key: string, image: Blob): void {
    this.cache.set(key, image);
    const [oldest] = this.cache.keys();
    if (this.cache.size > MAX_CACHE && oldest !== undefined) this.cache.delete(oldest);
  }

  private async fetch(item: FileLibraryItem): Promise<Blob | null> {
    if (this.running >= MAX_CONCURRENT) await new Promise<void>((start) => void this.queue.push(start));
    else this.running += 1;
    try {
      return await readFileBytes(item);
    } finally {
      // Passes the slot to the next request in the queue.
      const next = this.queue.shift();
      if (next) next();
      else this.running -= 1;
    }
  }
}

/** One cache per account, released with it. */
const thumbnailsOf = onceFor((_account: object) => new Thumbnails());

/** Returns an object URL for a file's thumbnail once it has loaded. */
export function useFileThumb(
  item: FileLibraryItem,
  isEnabled: boolean,
): { src: string | null; isLoading: boolean } {
  const account = useContext(AccountQueryCacheContext);
  const [state, setState] = useState<{ of: string; src: string | null } | null>(null);
  const key = thumbKeyOf(item);
  useEffect(() => {
    if (!isEnabled) return;
    let isCancelled = false;
    const address = thumbnailsOf(account)
      .load(item)
      .then((image) => image && pictureAddress(image));
    void address.then((src) => {
      if (!isCancelled) setState({ of: key, src });
    });
    return () => {
      isCancelled = true;
      void address.then((src) => src && URL.revokeObjectURL(src));
    };
    // Reloading the list creates new objects for unchanged files.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [account, key, isEnabled]);
  const current = state?.of === key ? state : null;
  return { src: current?.src ?? null, isLoading: isEnabled && !current };
}
