import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { compareVersions } from '@/platform/compare-versions';

/** A release of the web client as the service lists it. */
export interface WebVersionItem {
  id: number;
  version: string;
  /** Markdown. */
  changelog: string;
}

const WEB_VERSION_DISMISS_STORAGE_KEY = 'vostrel.web.dismissedAppVersion';

const field = (value: unknown, name: string): unknown =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>)[name] : undefined;

export function readWebVersionItems(body: unknown): WebVersionItem[] {
  const items = field(field(body, 'data'), 'items');
  if (!Array.isArray(items)) return [];
  return items.flatMap((item: unknown) => {
    const [id, version, changelog] = ['id', 'version', 'changelog'].map((name) => field(item, name));
    if (typeof version !== 'string' || !version.trim()) return [];
    return {
      id: typeof id === 'number' ? id : 0,
      version: version.trim(),
      changelog: typeof changelog === 'string' ? changelog : '',
    };
  });
}

/** The newest version, if it is above both the running one and the one that the user has dismissed. */
export function selectNewerWebVersion(
  currentVersion: string,
  items: readonly WebVersionItem[],
  dismissed: string | null,
): WebVersionItem | null {
  if (!currentVersion.trim()) return null;
  const minimumVersions = [currentVersion.trim(), ...(dismissed ? [dismissed.trim()] : [])];
  return (
    items
      .filter(({ version }) => minimumVersions.every((floor) => compareVersions(version, floor) > 0))
      .toSorted((one, other) => compareVersions(other.version, one.version) || other.id - one.id)[0] ?? null
  );
}

/** Stored per browser tab, so that the next visit offers the update again. */
export const readDismissedVersion = (): string | null =>
  readItemSync('sessionStorage', WEB_VERSION_DISMISS_STORAGE_KEY)?.trim() || null;
export const writeDismissedVersion = (version: string): void =>
  writeItemSync('sessionStorage', WEB_VERSION_DISMISS_STORAGE_KEY, version);

export const reloadWebPage = (): void => window.location.reload();
