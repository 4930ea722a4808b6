import { randomBase36, randomUuid } from '../random-id';

/** Returns the part after the last dot, or the whole name if it has no dot. */
const extension = (fileName: string): string => fileName.split('.').pop() ?? '';

export const buildAgentResourcePath = (userId: string, fileName: string): string =>
  `${userId}/agent/${randomUuid()}.${extension(fileName).toLowerCase() || 'bin'}`;

export const generateUniquePath = (fileName: string, userId: string): string =>
  `users/${userId}/${Date.now()}_${randomBase36(13)}.${extension(fileName)}`;

export const validateFileType = (file: Blob, allowedTypes: readonly string[]): boolean =>
  file.type !== '' && allowedTypes.includes(file.type);

export const validateFileSize = (file: Blob, maxMegabytes: number): boolean =>
  file.size <= maxMegabytes * 1024 * 1024;
