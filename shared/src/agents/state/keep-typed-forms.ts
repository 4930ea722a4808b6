import { keepEntries } from '@/core/storage/kept-entries';
import { withoutSecrets } from '../model/unsaved';

/**
 * Keeps on the device what a user has typed into the forms of existing agents and neither saved nor given up. Gives what was
 * there, by agent; an entry is taken out of it once its form is open.
 *
 * @param typed what all forms hold of that now, each with the id of its agent
 */
export const keepTypedForms = <Changes extends object>(
  prefix: string,
  subscribe: (onChange: () => void) => () => void,
  typed: () => readonly (readonly [id: number, changes: Changes])[],
): Promise<Record<string, Changes>> =>
  new Promise((resolve) => {
    let waiting: Record<string, Changes> = {};
    keepEntries<Changes>({
      prefix,
      restore: (found) => resolve((waiting = { ...found })),
      read: () => ({
        ...waiting,
        ...Object.fromEntries(typed().map(([id, changes]) => [id, withoutSecrets(changes)])),
      }),
      subscribe,
    });
  });
