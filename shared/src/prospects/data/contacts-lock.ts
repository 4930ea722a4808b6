import { holdLock, untilReleased } from '@/platform/window-locks';

const lockOf = (companyId: number) => `prospect-contacts.${companyId}`;

/**
 * Locks a company's contacts in all windows while they are saved: a save contains all of them, so it would overwrite what the user
 * pays for meanwhile.
 */
export const lockContacts = (companyId: number): (() => void) => holdLock(lockOf(companyId));
export const untilContactsSaved = (companyId: number): Promise<void> => untilReleased(lockOf(companyId));
