import { sharedPart } from '@/platform/shared-part';

/** The column beside a page in which the assistant edits it. */
export const EditPanel = sharedPart(async () => (await import('./editing/panel/EditPanel')).EditPanel);

export const KbFilesPage = sharedPart(async () => (await import('./library/FilesView')).FilesView, 'fills');

export const KbBuildsPage = sharedPart(
  async () => (await import('./build-records/BuildsView')).BuildsView,
  'fills',
);

/** The button in a page's head that opens its versions. */
export const KbVersionHistory = sharedPart(
  async () => (await import('./history/KbVersionHistory')).KbVersionHistory,
);
